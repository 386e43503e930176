import { inject, Injectable } from '@angular/core';
import { CanActivate, Router } from '@angular/router';
import { environment } from '../../settings';
import { storage } from '../storage';
import { AuthService } from './auth.service';

/** Keeps visitors out of the account pages. A stored sign-in that is not restored yet counts as one. */
@Injectable({ providedIn: 'root' })
export class AuthGuard implements CanActivate {
  private readonly auth = inject(AuthService);
  private readonly router = inject(Router);

  canActivate() {
    const signedIn = this.auth.user.value !== null || storage.get(environment.velmoKey) !== null;
    return signedIn || this.router.createUrlTree(['/sign-in']);
  }
}
