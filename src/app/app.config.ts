import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { ApplicationConfig, inject, Injectable } from '@angular/core';
import { provideIonicAngular } from '@ionic/angular/provide';
import { mdTransitionAnimation } from '@ionic/core/components';
import {
  provideTranslateLoader,
  provideTranslateService,
  TranslateLoader,
  TranslationObject,
} from '@ngx-translate/core';
import { API_BASE_URL } from './api/core';
import { AuthHeaderInterceptor } from './common/auth/interceptors';
import './common/icons';
import { provideLanguage } from './common/language.service';
import { responseCacheInterceptor } from './common/response-cache';
import { prefersReducedMotion } from './device/reduced-motion';
import { assetUrls } from './asset-urls';
import { environment } from './settings';
import { AppRoutingModule } from './shell/routes';

/** Timeout for loading the translations, in milliseconds. */
const TRANSLATION_TIMEOUT = 30_000;

@Injectable()
class TranslationFileLoader implements TranslateLoader {
  private readonly http = inject(HttpClient);

  getTranslation(language: string) {
    return this.http.get<TranslationObject>(assetUrls[language], { timeout: TRANSLATION_TIMEOUT });
  }
}

/** The providers of the whole app. */
export const AppModule: ApplicationConfig = {
  providers: [
    provideHttpClient(withInterceptors([responseCacheInterceptor, AuthHeaderInterceptor])),
    provideTranslateService({
      loader: provideTranslateLoader(TranslationFileLoader),
      retry: { count: 2, delay: 1000 },
    }),
    provideLanguage(),
    // Adds the page animation to the first download. Otherwise Ionic would load it at the first navigation, which would
    // fail without a connection.
    provideIonicAngular({
      mode: 'md',
      useSetInputAPI: true,
      navAnimation: mdTransitionAnimation,
      // Ionic runs its animations in JavaScript, where the CSS media query for reduced motion has no effect.
      animated: !prefersReducedMotion(),
    }),
    { provide: API_BASE_URL, useValue: environment.apiRoot },
    AppRoutingModule,
  ],
};
