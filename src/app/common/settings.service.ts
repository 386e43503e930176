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
    fromEvent(window, 'afterprint').subscribe(() => this.setTheme(this.getSelectedTheme()));
  }

  toggleTheme() {
    const theme = this.themeColor.value === 'defaultTheme' ? 'blackTheme' : 'defaultTheme';
    this.themeColor.next(theme);
    storage.set('theme', theme);
  }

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
