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
  const containsAny = (urlParts: string[]) => urlParts.some((part) => url.includes(part));
  if (containsAny(RamadanThemeUrls.grayUrls)) return 'var(--ramadan-blue)';
  if (containsAny(RamadanThemeUrls.pinkUrls)) return 'var(--ramadan-rose)';
  return 'var(--ramadan-sand)';
}
