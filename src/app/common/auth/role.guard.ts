import { inject, Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot, UrlTree } from '@angular/router';
import { AccountOrContactInfo } from '../../api/auth';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { AuthService } from './auth.service';
import { UserRole } from './user-role';

const ZAKAT_REQUESTS = '/auth/dashboard/official-parties/requesting-the-disbursement-zakat';

/** Route guard that opens a request page only if the route lists the role of the account. */
@Injectable({ providedIn: 'root' })
export class RoleGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);
  private readonly dialogs = inject(DialogService);
  private readonly commonService = inject(CommonService);

  async canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Promise<boolean | UrlTree> {
    const roles = route.firstChild?.data['roles'] as UserRole[] | undefined;
    const isVisitor = !this.auth.user.value;
    if (isVisitor) {
      const isOpenToVisitors = !!roles?.includes(UserRole.Anonymous);
      return isOpenToVisitors || this.getSignInUrl(state);
    }

    const account = await this.auth.waitForAccount();
    if (!account) {
      const hasSessionEnded = !this.auth.token;
      if (hasSessionEnded) return this.getSignInUrl(state);
      this.dialogs.showError();
      const isFirstPage = !this.router.navigated;
      return isFirstPage ? this.router.createUrlTree(['/home']) : false;
    }
    if (this.hasAccess(account, roles, state.url)) return true;
    this.showPermissionError();
    return false;
  }

  /** Whether the account may open the route. */
  private hasAccess(account: AccountOrContactInfo, roles: UserRole[] | undefined, url: string): boolean {
    const isDonor = !!account.contact?.isDonor;
    if (isDonor && roles?.includes(UserRole.Individual_Donor)) return true;
    // Accounts with the role `SpecialCategory` may only open zakat requests and routes that list this role.
    const isSpecialCategory = String(account.role?.value) === String(UserRole.SpecialCategory);
    const isZakatRequest = url.includes(ZAKAT_REQUESTS);
    if (isSpecialCategory && !isZakatRequest) return !!roles?.includes(UserRole.SpecialCategory);
    return !roles || this.auth.isRoleMatch(roles, account);
  }

  private getSignInUrl({ url }: RouterStateSnapshot): UrlTree {
    return this.router.createUrlTree(['/sign-in'], { queryParams: { Source: url } });
  }

  private async showPermissionError() {
    await this.dialogs.showError('forms.notifications.submit.permissionDenied');
    this.commonService.openNextPage('/home');
  }
}
