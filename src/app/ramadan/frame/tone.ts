import { inject } from '@angular/core';
import { Router } from '@angular/router';

/** What the addresses of the blue and of the rose pages hold; all others are of sand. */
export const RamadanThemeUrls = {
  grayUrls: ['about-ramdan-app', '/events-catagories', '/events-calendar', 'catagory-listing/', 'event-details'],
  pinkUrls: ['/media'],
};

/** The colour of the page that is being opened. */
export function injectTone(): string {
  const { url } = inject(Router);
  const isOneOf = (fragments: string[]) => fragments.some((fragment) => url.includes(fragment));
  const { grayUrls, pinkUrls } = RamadanThemeUrls;
  if (isOneOf(grayUrls)) return 'var(--ramadan-blue)';
  return isOneOf(pinkUrls) ? 'var(--ramadan-rose)' : 'var(--ramadan-sand)';
}
