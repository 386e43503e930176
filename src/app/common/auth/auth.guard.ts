import { inject, Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot } from '@angular/router';
import { environment } from '../../settings';
import { storage } from '../storage';
import { AuthService } from './auth.service';

/**
 * Keeps visitors out of the account pages; the sign-in leads on to the page that was wanted. At the start, a stored
 * sign-in that is not restored yet counts as one.
 */
@Injectable({ providedIn: 'root' })
export class AuthGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);

  canActivate(_: ActivatedRouteSnapshot, { url }: RouterStateSnapshot) {
    const isStored = !this.router.navigated && storage.get(environment.velmoKey) !== null;
    const signedIn = this.auth.user.value !== null || isStored;
    // to the dashboard it leads anyway
    const queryParams = url === '/dashboard' ? undefined : { Source: url };
    return signedIn || this.router.createUrlTree(['/sign-in'], { queryParams });
  }
}
