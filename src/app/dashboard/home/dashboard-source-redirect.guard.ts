import { inject, Injectable } from '@angular/core';
import { CanActivate, Router, UrlTree } from '@angular/router';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';

/** Redirects users who have signed in with the national digital identity to the page that required the sign-in. */
@Injectable({ providedIn: 'root' })
export class DashboardSourceRedirectGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly router = inject(Router);

  async canActivate(): Promise<true | UrlTree> {
    const returnUrl = this.commonService.getLocalStorage('uaepassSource');
    const hasUsedIdentity = this.commonService.getLocalStorage('loggedInByUAEPASS') !== null;
    if (returnUrl === null || !hasUsedIdentity) return true;
    this.commonService.removeLocalStorageKey('uaepassSource');
    await this.auth.waitForAccount();
    return this.router.parseUrl(returnUrl);
  }
}
