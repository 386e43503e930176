import { inject, Injectable } from '@angular/core';
import { CanActivate, Router, UrlTree } from '@angular/router';
import { RETURN_URL_KEY } from '../../common/auth/auth.service';
import { SIGNED_IN_WITH_IDENTITY_KEY } from '../../common/auth/identity-provider-session';
import { CommonService } from '../../common/common.service';

/** Opens the page that has required a sign-in with the national digital identity, instead of the dashboard. */
@Injectable({ providedIn: 'root' })
export class DashboardSourceRedirectGuard implements CanActivate {
  private readonly commonService = inject(CommonService);
  private readonly router = inject(Router);

  /**
   * Redirects to the URL that the sign-in page has stored. Usually `AuthService` has already opened it. But a phone can
   * close the app while the user signs in with the app of the national digital identity.
   */
  canActivate(): true | UrlTree {
    const isSignedInWithIdentity = this.commonService.getLocalStorage(SIGNED_IN_WITH_IDENTITY_KEY) !== null;
    const returnUrl = this.commonService.getLocalStorage(RETURN_URL_KEY);
    if (!isSignedInWithIdentity || returnUrl === null) return true;
    // Redirects only once, so that the user can open the dashboard afterwards.
    this.commonService.removeLocalStorageKey(RETURN_URL_KEY);
    return this.router.parseUrl(returnUrl);
  }
}
