import { inject, Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot } from '@angular/router';
import { environment } from '../../settings';
import { storage } from '../storage';
import { AuthService } from './auth.service';

/** Route guard that redirects visitors to the sign-in page. */
@Injectable({ providedIn: 'root' })
export class AuthGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);

  canActivate(_route: ActivatedRouteSnapshot, { url }: RouterStateSnapshot) {
    const isSignedIn = this.auth.user.value !== null;
    // When the app starts, the router runs this guard before the app restores the stored session.
    const willRestoreSession = !this.router.navigated && storage.get(environment.velmoKey) !== null;
    if (isSignedIn || willRestoreSession) return true;
    // The sign-in page opens the dashboard by default, so the dashboard needs no return URL.
    const queryParams = url === '/dashboard' ? undefined : { Source: url };
    return this.router.createUrlTree(['/sign-in'], { queryParams });
  }
}
