import { DOCUMENT, inject, Injectable, provideAppInitializer } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, Observable } from 'rxjs';
import { storage } from './storage';

export type Language = 'ar' | 'en';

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

  /** Emits the language of the app. Null before the first start of the app. */
  readonly languageSubject = new BehaviorSubject(storage.get('lang'));

  constructor() {
    this.translate.onLangChange.subscribe(({ lang }) => this.applyLanguage(lang));
  }

  get currentLang(): string | null {
    return this.languageSubject.value;
  }

  /** Loads the translations of a language and then applies it. Keeps the current language if they fail to load. */
  setLang(lang: string): Observable<unknown> {
    return this.translate.use(lang);
  }

  private applyLanguage(lang: string) {
    const { body, documentElement: html } = this.document;
    const direction = lang === 'ar' ? 'rtl' : 'ltr';
    html.lang = lang;
    html.dir = direction;
    body.dir = direction;
    body.classList.remove('ar', 'en');
    body.classList.add(lang);
    storage.set('lang', lang);
    this.languageSubject.next(lang);
  }

  setDefualtLanguage(fallbackLanguage: string) {
    const isSupported = ['ar', 'en'].includes(this.currentLang ?? '');
    return this.setLang(isSupported ? this.currentLang! : fallbackLanguage);
  }

  /** Returns the language of the app in this browser tab. Another tab may use another language. */
  getCurrentLang(): string | null {
    return this.currentLang;
  }
}

/** Delays the start of the app until the translations of the stored language are loaded. The default is Arabic. */
export const provideLanguage = () => provideAppInitializer(() => inject(LanguageService).setDefualtLanguage('ar'));
