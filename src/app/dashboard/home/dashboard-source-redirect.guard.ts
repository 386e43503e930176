import { inject, Injectable } from '@angular/core';
import { CanActivate, RedirectCommand, Router } from '@angular/router';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { REUSE_PAGE } from '../../common/navigation/history.service';

/** Redirects users who have signed in with the national digital identity to the page that required the sign-in. */
@Injectable({ providedIn: 'root' })
export class DashboardSourceRedirectGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly router = inject(Router);

  async canActivate(): Promise<true | RedirectCommand> {
    const returnUrl = this.commonService.getLocalStorage('uaepassSource');
    const hasUsedIdentity = this.commonService.getLocalStorage('loggedInByUAEPASS') !== null;
    if (returnUrl === null || !hasUsedIdentity) return true;
    this.commonService.removeLocalStorageKey('uaepassSource');
    await this.auth.waitForAccount();
    return new RedirectCommand(this.router.parseUrl(returnUrl), { info: REUSE_PAGE });
  }
}
