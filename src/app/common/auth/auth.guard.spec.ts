import { TestBed } from '@angular/core/testing';
import { ActivatedRouteSnapshot, provideRouter, Router, RouterStateSnapshot } from '@angular/router';
import { BehaviorSubject } from 'rxjs';
import { environment } from '../../settings';
import { AuthGuard } from './auth.guard';
import { AuthService } from './auth.service';

describe('AuthGuard', () => {
  const user = new BehaviorSubject<object | null>(null);

  beforeEach(() => {
    user.next(null);
    localStorage.clear();
    TestBed.configureTestingModule({ providers: [provideRouter([]), { provide: AuthService, useValue: { user } }] });
  });

  const check = (url: string) =>
    TestBed.inject(AuthGuard).canActivate({} as ActivatedRouteSnapshot, { url } as RouterStateSnapshot);

  it('redirects a visitor to the sign-in page, with the requested page as return URL', () => {
    expect(String(check('/dashboard'))).toBe('/sign-in');
    expect(String(check('/case-managment/7/preview'))).toBe('/sign-in?Source=%2Fcase-managment%2F7%2Fpreview');
    expect(TestBed.inject(Router).url).toBe('/');
  });

  it('admits a signed-in user, and a user whose stored session is not restored yet', () => {
    localStorage.setItem(environment.velmoKey, '{}');
    expect(check('/profile')).toBe(true);
    localStorage.clear();
    user.next({});
    expect(check('/profile')).toBe(true);
  });
});
