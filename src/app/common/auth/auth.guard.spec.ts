import { TestBed } from '@angular/core/testing';
import { provideRouter, Router } from '@angular/router';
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

  it('sends a visitor to the sign-in page', () => {
    expect(String(TestBed.inject(AuthGuard).canActivate())).toBe('/sign-in');
    expect(TestBed.inject(Router).url).toBe('/');
  });

  it('admits a signed-in person, also one whose stored sign-in is not restored yet', () => {
    localStorage.setItem(environment.velmoKey, '{}');
    expect(TestBed.inject(AuthGuard).canActivate()).toBe(true);
    localStorage.clear();
    user.next({});
    expect(TestBed.inject(AuthGuard).canActivate()).toBe(true);
  });
});
