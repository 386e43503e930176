/*
 * Checks the route guard against a stub session whose token each test sets before it calls the
 * guard, so that no real sign-in or navigation takes place.
 */
import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, provideRouter, Router, RouterStateSnapshot } from '@angular/router';
import { AuthGuard } from './auth.guard';
import { AuthService } from './auth.service';

describe('AuthGuard', () => {
  const auth: { token: object | null } = { token: null };

  beforeEach(() => {
    auth.token = null;
    TestBed.configureTestingModule({ providers: [provideRouter([]), { provide: AuthService, useValue: auth }] });
  });

  const check = (url: string) =>
    TestBed.inject(AuthGuard).canActivate({} as ActivatedRouteSnapshot, { url } as RouterStateSnapshot);

  it('redirects a visitor to the sign-in page, with the requested page as return URL', () => {
    expect(String(check('/dashboard'))).toBe('/sign-in');
    expect(String(check('/case-managment/7/preview'))).toBe('/sign-in?Source=%2Fcase-managment%2F7%2Fpreview');
    // The guard only builds a URL tree and leaves the redirect to the router, so the current URL
    // is still the initial one.
    expect(TestBed.inject(Router).url).toBe('/');
  });

  it('admits a signed-in user', () => {
    auth.token = {};
    expect(check('/profile')).toBe(true);
  });
});
