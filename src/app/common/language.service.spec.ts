/*
 * Loads one language successfully and lets the next one fail, then checks that the language and
 * the text direction are still those of the first.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateLoader, provideTranslateService, TranslateLoader } from '@ngx-translate/core';
import { of, throwError } from 'rxjs';
import { LanguageService } from './language.service';

class ArabicOnly implements TranslateLoader {
  getTranslation(language: string) {
    return language === 'ar' ? of({}) : throwError(() => new Error('no connection'));
  }
}

it('the app keeps its language when the translations of the new language cannot be loaded', () => {
  TestBed.configureTestingModule({
    providers: [provideTranslateService({ loader: provideTranslateLoader(ArabicOnly) })],
  });
  const language = TestBed.inject(LanguageService);
  // The calls need no subscriber, because `use` starts loading itself. `of({})` answers at once,
  // so Arabic is applied before English is tried.
  language.setLang('ar');
  language.setLang('en');
  expect([language.getCurrentLang(), language.languageSubject.value, document.dir]).toEqual(['ar', 'ar', 'rtl']);
});
