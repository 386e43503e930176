import { inject, Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot, UrlTree } from '@angular/router';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { HistoryService } from '../navigation/history.service';
import { AuthService } from './auth.service';
import { UserRole } from './user-role';

const ZAKAT_REQUESTS = '/auth/dashboard/official-parties/requesting-the-disbursement-zakat';

/** Admits a person to a request page by the roles that its route lists. */
@Injectable({ providedIn: 'root' })
export class RoleGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);
  private readonly dialogs = inject(DialogService);
  private readonly commonService = inject(CommonService);
  private readonly history = inject(HistoryService);

  async canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Promise<boolean | UrlTree> {
    const roles = route.firstChild?.data['roles'] as UserRole[] | undefined;
    if (!this.auth.user.value) {
      return !!roles?.includes(UserRole.Anonymous) || this.getSignInUrl(state);
    }

    // another language brings the record anew, and nobody else
    const account = this.auth.contact.value ?? (await this.auth.waitForContact());
    if (!account) {
      if (!this.auth.token) return this.getSignInUrl(state);
      this.dialogs.showError();
      return this.router.navigated ? false : this.router.createUrlTree(['/home']);
    }
    if (account.contact?.isDonor && roles?.includes(UserRole.Individual_Donor)) return true;
    const isSpecialCategory = String(account.role?.value) === String(UserRole.SpecialCategory);
    const isAllowed =
      isSpecialCategory && !state.url.includes(ZAKAT_REQUESTS)
        ? roles?.includes(UserRole.SpecialCategory)
        : !roles || this.auth.isRoleMatch(roles, account);
    if (!isAllowed && !this.history.skipForbiddenPage(state.url)) this.showPermissionError();
    return !!isAllowed;
  }

  private getSignInUrl({ url }: RouterStateSnapshot): UrlTree {
    return this.router.createUrlTree(['/sign-in'], { queryParams: { Source: url } });
  }

  private async showPermissionError() {
    await this.dialogs.showError('forms.notifications.submit.permissionDenied');
    this.commonService.openNextPage('/home');
  }
}
