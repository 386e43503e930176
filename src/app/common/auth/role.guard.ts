import { Location } from '@angular/common';
import { inject, Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot, UrlTree } from '@angular/router';
import { AccountOrContactInfo } from '../../api/auth';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { AuthService } from './auth.service';
import { UserRole } from './user-role';

const ZAKAT_REQUESTS = '/auth/dashboard/official-parties/requesting-the-disbursement-zakat';

/** Donors have the role `Individual`. Only a mark in their contact data shows that they are donors. */
const isDonorWithAccess = ({ contact }: AccountOrContactInfo, roles: UserRole[]) =>
  roles.includes(UserRole.Individual_Donor) && !!contact?.isDonor;

/** Route guard that opens a request page only if the route lists the role of the account. */
@Injectable({ providedIn: 'root' })
export class RoleGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly dialogs = inject(DialogService);
  private readonly commonService = inject(CommonService);

  async canActivate(route: ActivatedRouteSnapshot, state: RouterStateSnapshot): Promise<boolean | UrlTree> {
    // This guard protects the parent route of the request pages, but each page lists its own roles.
    const roles = route.firstChild?.data['roles'] as UserRole[] | undefined;
    const account = await this.auth.waitForAccount();
    const isVisitor = !this.auth.token;
    if (isVisitor) {
      const isOpenToVisitors = !!roles?.includes(UserRole.Anonymous);
      return isOpenToVisitors || this.getSignInUrl(state);
    }
    // If the account has failed to load, the page loads it again, and shows an error with "Try again" if this also fails.
    // The back office checks the permission at each call.
    if (!account) return true;
    // The URL matters only for accounts with the role `SpecialCategory`.
    if (this.hasAccess(account, roles, state.url)) return true;
    this.showPermissionErrorAndOpenHome();
    return false;
  }

  /**
   * Whether the account may open a route. Routes without roles are open to all accounts, except to those with the role
   * `SpecialCategory`, which may only request zakat.
   */
  private hasAccess(account: AccountOrContactInfo, roles: UserRole[] | undefined, url: string): boolean {
    if (roles) return this.auth.isRoleMatch(roles, account) || isDonorWithAccess(account, roles);
    const isSpecialCategory = String(account.role?.value) === String(UserRole.SpecialCategory);
    return !isSpecialCategory || url.includes(ZAKAT_REQUESTS);
  }

  private getSignInUrl({ url }: RouterStateSnapshot): UrlTree {
    return this.router.createUrlTree(['/sign-in'], { queryParams: { Source: url } });
  }

  private async showPermissionErrorAndOpenHome() {
    await this.dialogs.showError('forms.notifications.submit.permissionDenied');
    // If the user has opened the page by URL, and not with a tap in the app, the browser still shows this URL. It also shows
    // another URL while the user closes the error with the back button.
    const showsRejectedUrl = this.location.path() !== this.router.url && !this.router.currentNavigation();
    // Otherwise, the back button would lead to the same error again.
    if (showsRejectedUrl) this.commonService.replacePage('/home');
    else this.commonService.openNextPage('/home');
  }
}
