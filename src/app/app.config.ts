import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { ApplicationConfig, inject, Injectable } from '@angular/core';
import { provideIonicAngular } from '@ionic/angular/provide';
import {
  provideTranslateLoader,
  provideTranslateService,
  TranslateLoader,
  TranslationObject,
} from '@ngx-translate/core';
import { API_BASE_URL } from './api/core';
import { AuthHeaderInterceptor } from './common/auth/interceptors';
import { provideLanguage } from './common/language.service';
import { lastingAnswers } from './common/lasting-answers';
import { environment } from './settings';
import { AppRoutingModule } from './shell/routes';

@Injectable()
class TranslationFiles implements TranslateLoader {
  private readonly http = inject(HttpClient);

  getTranslation(language: string) {
    return this.http.get<TranslationObject>(`assets/i18n/${language}.json`);
  }
}

/** What the whole app shares. */
export const AppModule: ApplicationConfig = {
  providers: [
    provideHttpClient(withInterceptors([lastingAnswers, AuthHeaderInterceptor])),
    provideTranslateService({ loader: provideTranslateLoader(TranslationFiles) }),
    provideLanguage(),
    provideIonicAngular({ mode: 'md', useSetInputAPI: true }),
    { provide: API_BASE_URL, useValue: environment.apiRoot },
    AppRoutingModule,
  ],
};
