import { DOCUMENT, inject, Injectable, provideAppInitializer } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, Observable } from 'rxjs';
import { storage } from './storage';

export type Language = 'ar' | 'en';

const getStoredLanguage = (): Language | null => {
  const lang = storage.get('lang');
  return lang === 'ar' || lang === 'en' ? lang : null;
};

/** The app's own language, where the page may name that into which a browser has translated it. */
export const getAppLanguage = (): Language => (document.dir === 'rtl' ? 'ar' : 'en');

/** The current language, the translation table that goes with it, and the direction of the document. */
@Injectable({ providedIn: 'root' })
export class LanguageService {
  private readonly translate = inject(TranslateService);
  private readonly document = inject(DOCUMENT);

  currentLang: string | null = getStoredLanguage();
  readonly languageSubject = new BehaviorSubject(this.currentLang);

  constructor() {
    // once the new table is in use, everything that shows texts hears of the language again
    this.translate.onLangChange.subscribe(({ lang }) => {
      this.currentLang = lang;
      this.applyLanguage(lang);
    });
  }

  /** Tells when the texts are there. If they cannot be read, the app goes back to the language that it has texts for. */
  setLang(lang: string): Observable<unknown> {
    const previousLang = this.translate.getCurrentLang();
    storage.set('lang', lang);
    const translations = this.translate.use(lang);
    this.applyLanguage(lang);
    translations.subscribe({ error: () => previousLang && previousLang !== lang && this.setLang(previousLang) });
    return translations;
  }

  private applyLanguage(lang: string) {
    const { body, documentElement: html } = this.document;
    const direction = lang === 'ar' ? 'rtl' : 'ltr';
    body.classList.remove('ar', 'en', 'defaultTheme', 'blackTheme');
    body.classList.add(lang, storage.get('theme') ?? 'defaultTheme');
    this.languageSubject.next(lang);
    html.lang = lang;
    html.dir = body.dir = direction;
  }

  setDefualtLanguage(fallback: string) {
    return this.setLang(this.getCurrentLang() ?? fallback);
  }

  /** The language on show: another window may have stored its own since. */
  getCurrentLang(): string | null {
    return this.languageSubject.value;
  }
}

/** The app begins in the language of the last visit, and only with its texts. */
export const provideLanguage = () => provideAppInitializer(() => inject(LanguageService).setDefualtLanguage('ar'));
