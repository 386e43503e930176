import { DOCUMENT, inject, Injectable } from '@angular/core';
import { BehaviorSubject, fromEvent } from 'rxjs';
import { storage } from './storage';

export type Theme = 'defaultTheme' | 'blackTheme';
const FONT_SIZES = ['small', 'normal', 'larg'];

/** Changes the colour theme and the text size. */
@Injectable({ providedIn: 'root' })
export class SettingsService {
  private readonly document = inject(DOCUMENT);

  readonly themeColor = new BehaviorSubject(this.getSelectedTheme());

  constructor() {
    this.themeColor.subscribe((theme) => this.setTheme(theme));
    // Prints with the light theme, because paper is white.
    fromEvent(window, 'beforeprint').subscribe(() => this.setTheme('defaultTheme'));
    fromEvent(window, 'afterprint').subscribe(() => this.setTheme(this.themeColor.value));
  }

  /** Whether the app has the theme of the system. This is the default. */
  get followsSystemTheme(): boolean {
    return storage.get('themeChanged') !== 'false';
  }

  setFollowsSystemTheme(followsSystem: boolean) {
    storage.set('themeChanged', followsSystem);
    this.applyTheme();
  }

  /** Applies the theme of the system, or the theme that the user has selected instead. */
  applyTheme() {
    if (this.followsSystemTheme) this.selectTheme(getSystemTheme());
    else this.themeColor.next(this.getSelectedTheme());
  }

  toggleTheme() {
    this.selectTheme(this.themeColor.value === 'defaultTheme' ? 'blackTheme' : 'defaultTheme');
  }

  private selectTheme(theme: Theme) {
    storage.set('theme', theme);
    this.themeColor.next(theme);
  }

  /** Changes the visible theme, but not the theme that the user has selected. */
  setTheme(theme: string) {
    const { classList } = this.document.body;
    classList.remove('blackTheme', 'defaultTheme');
    classList.add(theme);
  }

  getSelectedTheme(): string {
    return storage.get('theme') ?? 'defaultTheme';
  }

  /** Returns the visible theme. While printing, it may differ from the theme that the user has selected. */
  getSelectedThemeDetails(): Theme {
    return this.document.body.classList.contains('defaultTheme') ? 'defaultTheme' : 'blackTheme';
  }

  changeFontSize(fontSize: string) {
    if (!FONT_SIZES.includes(fontSize)) return;
    const { classList } = this.document.documentElement;
    classList.remove(...FONT_SIZES);
    classList.add(fontSize);
    storage.set('font', fontSize);
  }
}

const getSystemTheme = (): Theme =>
  matchMedia('(prefers-color-scheme: dark)').matches ? 'blackTheme' : 'defaultTheme';
