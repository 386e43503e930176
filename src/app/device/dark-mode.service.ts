import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class DarkModeService {
  /** Whether the system uses dark mode. Returns undefined if the browser does not support the media query. */
  isDarkModeOn(): boolean | undefined {
    return globalThis.matchMedia?.('(prefers-color-scheme: dark)').matches;
  }
}
