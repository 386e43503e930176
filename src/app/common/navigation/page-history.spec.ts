import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NavigationEnd, NavigationExtras, provideRouter, Router, withRouterConfig } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, firstValueFrom } from 'rxjs';
import { PageHistory } from './page-history';

@Component({ template: '' })
class TestPage {}

describe('PageHistory', () => {
  let history: PageHistory;
  let router: Router;
  let canOpenPage: boolean;

  beforeEach(async () => {
    const navigate = (url: string, extras: NavigationExtras) => router.navigateByUrl(url, extras);
    TestBed.configureTestingModule({
      providers: [
        provideRouter(
          [
            { path: 'forbidden', component: TestPage, canActivate: [() => canOpenPage] },
            { path: '**', component: TestPage },
          ],
          withRouterConfig({ onSameUrlNavigation: 'reload', canceledNavigationResolution: 'computed' }),
        ),
        provideLocationMocks(),
        {
          provide: NavController,
          useValue: {
            navigateForward: navigate,
            navigateBack: navigate,
            back: () => TestBed.inject(Location).back(),
          },
        },
      ],
    });
    router = TestBed.inject(Router);
    history = TestBed.inject(PageHistory);
    router.setUpLocationChangeListener();
    await router.navigateByUrl('/start');
  });

  const goBack = async () => {
    const navigationEnd = firstValueFrom(router.events.pipe(filter((event) => event instanceof NavigationEnd)));
    history.back();
    await navigationEnd;
    return router.url;
  };

  it('navigates back to the previous page, and from the first page to the home page', async () => {
    for (const url of ['/faq', '/services', '/services']) await router.navigateByUrl(url);
    expect([await goBack(), await goBack(), await goBack()]).toEqual(['/faq', '/start', '/home']);
  });

  it('skips a replaced page', async () => {
    await router.navigateByUrl('/form');
    await router.navigateByUrl('/sign-in');
    expect(await history.replaceVisiblePage('/register')).toBe(true);
    expect([router.url, await goBack()]).toEqual(['/register', '/form']);
  });

  it('returns to the previous page instead of adding it to the history once more', async () => {
    await router.navigateByUrl('/sign-in');
    await router.navigateByUrl('/register');
    expect(await history.closeVisiblePage('/sign-in')).toBe(true);
    expect([router.url, await goBack()]).toEqual(['/sign-in', '/start']);
  });

  it('keeps the visible page open if a route guard prevents the navigation to the previous page', async () => {
    canOpenPage = true;
    await router.navigateByUrl('/forbidden');
    await router.navigateByUrl('/sign-in');
    canOpenPage = false;
    expect(await history.closeVisiblePage('/forbidden')).toBe(false);
    expect(router.url).toBe('/sign-in');
  });

  it('replaces the visible page if the browser is already navigating back', async () => {
    await router.navigateByUrl('/sign-in');
    await router.navigateByUrl('/register');
    TestBed.inject(Location).back();
    await history.closeVisiblePage('/sign-in');
    expect([router.url, await goBack()]).toEqual(['/sign-in', '/start']);
  });
});
