import { HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { finalize } from 'rxjs';
import { AuthService } from './auth.service';
import { CommonService } from './common.service';
import { LanguageService } from './language.service';

/** Adds the sign-in token, the language and the source of the sign-in to every request. */
export const AuthHeaderInterceptor: HttpInterceptorFn = (request, next) => {
  const user = inject(AuthService).user.value;
  const language = inject(LanguageService).languageSubject.value;
  const source = inject(CommonService).getLocalStorage('uaepassType') ?? 'Mobile';
  return next(
    request.clone({
      setHeaders: {
        ...(user && { Authorization: `${user.tokenType} ${user.accessToken}` }),
        ...(language && { 'Accept-Language': language, Source: source }),
      },
    }),
  );
};

/** Shows the loading overlay for requests that ask for it, and hides it when the last request has ended. */
export const LoaderInterceptor: HttpInterceptorFn = (request, next) => {
  const commonService = inject(CommonService);
  commonService.requestStarted();
  return next(request).pipe(finalize(() => commonService.requestEnded()));
};
