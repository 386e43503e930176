import { HttpErrorResponse, HttpInterceptorFn } from '@angular/common/http';
import { inject } from '@angular/core';
import { catchError, from, switchMap, throwError } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { CommonService } from '../common.service';
import { LanguageService } from '../language.service';
import { AuthService } from './auth.service';

const UNAUTHORIZED = 401;
const ACCOUNT_PATH = AuthClient.operations.getAccountOrContactInfo.path;

/**
 * HTTP interceptor that adds the access token and the language to each API call. If a call gets the status 401, the user
 * may only lack the permission for it. So they are signed out only if the back office also rejects the call that loads
 * their account.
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
  const onError = (error: HttpErrorResponse) => {
    const isCurrentToken = token !== null && token === auth.token;
    const isUnauthorized = error.status === UNAUTHORIZED && isCurrentToken;
    if (!isUnauthorized) throw error;
    if (request.url.endsWith(ACCOUNT_PATH)) {
      auth.expireSession();
      throw error;
    }
    // The caller gets the error after this check, because a page must not show it if the session ends.
    return from(auth.reloadAccount()).pipe(switchMap(() => throwError(() => error)));
  };
  return next(requestWithHeaders).pipe(catchError(onError));
};
