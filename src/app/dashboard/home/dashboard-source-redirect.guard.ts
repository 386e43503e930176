import { inject, Injectable } from '@angular/core';
import { CanActivate, RedirectCommand, Router } from '@angular/router';
import { catchError, map, Observable, of } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { RETURN } from '../../common/navigation/history.service';

/** Leads a person who signed in through the national identity back to the page that had asked for it, once. */
@Injectable({ providedIn: 'root' })
export class DashboardSourceRedirectGuard implements CanActivate {
  private readonly client = inject(AuthClient);
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly router = inject(Router);

  canActivate(): true | Observable<RedirectCommand> {
    const source = this.commonService.getLocalStorage('uaepassSource');
    if (source === null || this.commonService.getLocalStorage('loggedInByUAEPASS') === null) return true;
    this.commonService.removeLocalStorageKey('uaepassSource');
    return this.client.getAccountOrContactInfo().pipe(
      map((account) => this.auth.contact.next(account)),
      catchError(() => of(undefined)),
      map(() => new RedirectCommand(this.router.parseUrl(source), { info: RETURN })),
    );
  }
}
