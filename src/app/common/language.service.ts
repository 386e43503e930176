import { DOCUMENT, inject, Injectable, provideAppInitializer } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, Observable } from 'rxjs';
import { storage } from './storage';

export type Language = 'ar' | 'en';

const getStoredLanguage = (): Language | null => {
  const lang = storage.get('lang');
  return lang === 'ar' || lang === 'en' ? lang : null;
};

/**
 * Returns the language of the app. Does not read the `lang` attribute of the page, because browsers change it when they
 * translate the page.
 */
export const getAppLanguage = (): Language => (document.dir === 'rtl' ? 'ar' : 'en');

/** Changes the language of the app: its translations, the text direction, and the `lang` attribute of the page. */
@Injectable({ providedIn: 'root' })
export class LanguageService {
  private readonly translate = inject(TranslateService);
  private readonly document = inject(DOCUMENT);

  currentLang: string | null = getStoredLanguage();
  readonly languageSubject = new BehaviorSubject(this.currentLang);

  constructor() {
    // Emits the language again after its translations have been loaded, so that all texts are updated.
    this.translate.onLangChange.subscribe(({ lang }) => {
      this.currentLang = lang;
      this.applyLanguageToPage(lang);
    });
  }

  /**
   * Changes the language of the app and emits when the translations are loaded. Restores the previous language if the
   * translations cannot be loaded.
   */
  setLang(lang: string): Observable<unknown> {
    const previousLang = this.translate.getCurrentLang();
    storage.set('lang', lang);
    const translations = this.translate.use(lang);
    this.applyLanguageToPage(lang);
    translations.subscribe({
      error: () => {
        if (previousLang && previousLang !== lang) this.setLang(previousLang);
      },
    });
    return translations;
  }

  private applyLanguageToPage(lang: string) {
    const { body, documentElement: html } = this.document;
    const direction = lang === 'ar' ? 'rtl' : 'ltr';
    body.classList.remove('ar', 'en', 'defaultTheme', 'blackTheme');
    body.classList.add(lang, storage.get('theme') ?? 'defaultTheme');
    this.languageSubject.next(lang);
    html.lang = lang;
    body.dir = direction;
    html.dir = direction;
  }

  setDefualtLanguage(fallbackLanguage: string) {
    return this.setLang(this.getCurrentLang() ?? fallbackLanguage);
  }

  /** Returns the language of the app in this browser tab. Another tab may use another language. */
  getCurrentLang(): string | null {
    return this.languageSubject.value;
  }
}

/** Delays the start of the app until the translations of the stored language are loaded. The default is Arabic. */
export const provideLanguage = () => provideAppInitializer(() => inject(LanguageService).setDefualtLanguage('ar'));
