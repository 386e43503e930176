import { TestBed } from '@angular/core/testing';
import { provideTranslateLoader, provideTranslateService, TranslateLoader } from '@ngx-translate/core';
import { of, throwError } from 'rxjs';
import { LanguageService } from './language.service';

class ArabicOnly implements TranslateLoader {
  getTranslation(language: string) {
    return language === 'ar' ? of({}) : throwError(() => new Error('no connection'));
  }
}

it('keeps the whole app in its language when the texts of another cannot be read', () => {
  TestBed.configureTestingModule({
    providers: [provideTranslateService({ loader: provideTranslateLoader(ArabicOnly) })],
  });
  const language = TestBed.inject(LanguageService);
  language.setLang('ar');
  language.setLang('en');
  expect([language.getCurrentLang(), language.languageSubject.value, document.dir]).toEqual(['ar', 'ar', 'rtl']);
});
