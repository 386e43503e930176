import { inject } from '@angular/core';
import { Router } from '@angular/router';

/**
 * URL parts of the Ramadan pages with a gray or pink background. All other pages have a sand-coloured background.
 */
export const RamadanThemeUrls = {
  grayUrls: ['about-ramdan-app', '/events-catagories', '/events-calendar', 'catagory-listing/', 'event-details'],
  pinkUrls: ['/media'],
};

/** Returns the background colour of the current Ramadan page. Must be called in an injection context. */
export function injectTone(): string {
  const { url } = inject(Router);
  const containsAny = (urlParts: string[]) => urlParts.some((part) => url.includes(part));
  if (containsAny(RamadanThemeUrls.grayUrls)) return 'var(--ramadan-gray)';
  if (containsAny(RamadanThemeUrls.pinkUrls)) return 'var(--ramadan-pink)';
  return 'var(--ramadan-sand)';
}
