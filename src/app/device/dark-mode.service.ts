import { Injectable } from '@angular/core';

@Injectable({ providedIn: 'root' })
export class DarkModeService {
  /** Whether the system is in dark mode; nothing when it does not tell. */
  isDark(): boolean | undefined {
    return globalThis.matchMedia?.('(prefers-color-scheme: dark)').matches;
  }
}
