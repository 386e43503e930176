import { inject, Injectable } from '@angular/core';
import { ActivatedRouteSnapshot, CanActivate, Router, RouterStateSnapshot } from '@angular/router';
import { AuthService } from './auth.service';

/** Route guard that redirects visitors to the sign-in page. */
@Injectable({ providedIn: 'root' })
export class AuthGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);

  canActivate(_route: ActivatedRouteSnapshot, { url }: RouterStateSnapshot) {
    if (this.auth.token) return true;
    // The sign-in page opens the dashboard by default, so the dashboard needs no return URL.
    const queryParams = url === '/dashboard' ? undefined : { Source: url };
    return this.router.createUrlTree(['/sign-in'], { queryParams });
  }
}
