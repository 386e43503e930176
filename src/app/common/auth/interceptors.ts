import { HttpErrorResponse, HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { tap } from 'rxjs';
import { CommonService } from '../common.service';
import { LanguageService } from '../language.service';
import { AuthService } from './auth.service';

/**
 * HTTP interceptor that adds the access token and the language to each API call. Signs the user out if the back office
 * rejects the token.
 */
export const AuthHeaderInterceptor: HttpInterceptorFn = (request, next) => {
  const auth = inject(AuthService);
  const { token } = auth;
  const language = inject(LanguageService).languageSubject.value;
  const source = inject(CommonService).getLocalStorage('uaepassType') === 'Portal' ? 'Portal' : 'Mobile';
  const requestWithHeaders = request.clone({
    setHeaders: {
      ...(token && { Authorization: `${token.tokenType} ${token.accessToken}` }),
      ...(language && { 'Accept-Language': language, Source: source }),
    },
  });
  const onError = ({ status }: HttpErrorResponse) => {
    const isCurrentToken = token !== null && token === auth.token;
    if (status === 401 && isCurrentToken) auth.expireSession();
  };
  return next(requestWithHeaders).pipe(tap({ error: onError }));
};
