import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { DefaultUrlSerializer, Router } from '@angular/router';
import { AuthService } from '../../common/auth/auth.service';
import { SignInOrigin } from '../../common/auth/sign-in-origin';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { PageHistory } from '../../common/navigation/page-history';
import { IdentityService } from '../identity.service';
import { oauthState } from '../oauth-state';
import { UaepassPagePage } from './uaepass-page.page';

const profile = { uuid: 'u-1', email: 'a@b.org', firstnameEN: 'Hassan' };

describe('UaepassPagePage', () => {
  const identity = { loadProfile: vi.fn(), signInToAccount: vi.fn(), profile: { set: vi.fn() } };
  const showMessage = vi.fn();
  const replacePage = vi.fn();

  const openPage = async (query: string) => {
    TestBed.configureTestingModule({
      providers: [
        provideLocationMocks(),
        { provide: Router, useValue: { parseUrl: (url: string) => new DefaultUrlSerializer().parse(url) } },
        { provide: AuthService, useValue: { token: null } },
        { provide: IdentityService, useValue: identity },
        { provide: PageHistory, useValue: { closeVisiblePage: replacePage } },
        { provide: DialogService, useValue: { showMessage } },
        { provide: SignInOrigin, useValue: {} },
        {
          provide: CommonService,
          useValue: { replacePage, openNextPage: replacePage, removeLocalStorageKey: vi.fn() },
        },
      ],
    });
    TestBed.inject(Location).go(`/authstate${query}&state=${oauthState.create()}`);
    // The app may open the page twice, but the authorization code is valid only once.
    for (const _ of [1, 2]) await TestBed.runInInjectionContext(() => new UaepassPagePage()).ionViewWillEnter();
  };

  beforeEach(() => {
    vi.resetAllMocks();
    identity.loadProfile.mockResolvedValue(profile);
    identity.signInToAccount.mockResolvedValue(false);
  });

  it('signs the user in if their identity is linked to an account', async () => {
    identity.signInToAccount.mockResolvedValue(true);
    await openPage('?code=AB12');
    expect(identity.loadProfile.mock.calls).toEqual([['AB12']]);
    expect([showMessage, replacePage, identity.profile.set].map((mock) => mock.mock.calls)).toEqual([[], [], []]);
  });

  it.each([
    ['onConfirm', '/sign-in-uaepass'],
    [undefined, '/register/uaepass'],
  ])('asks a user without an account whether they have one: %s opens %s', async (result, nextUrl) => {
    showMessage.mockResolvedValue(result);
    await openPage('?code=AB12');
    expect(identity.profile.set.mock.calls).toEqual([[profile]]);
    expect(replacePage.mock.calls).toEqual([[nextUrl]]);
  });

  it.each<[string, string, () => void, string]>([
    ['a cancelled sign-in', '?error=access_denied', () => undefined, 'generic-error.uaepasscanceled'],
    [
      'a failed profile request',
      '?code=1',
      () => identity.loadProfile.mockRejectedValue(new Error()),
      'generic-error.text',
    ],
    [
      'a rejected authorization code',
      '?code=1',
      () => identity.loadProfile.mockRejectedValue({ status: 400 }),
      'generic-error.text',
    ],
    [
      'a server error',
      '?code=1',
      () => identity.signInToAccount.mockRejectedValue({ status: 502 }),
      'generic-error.text',
    ],
    [
      'a rejected account',
      '?code=1',
      () => identity.signInToAccount.mockRejectedValue({ status: 400 }),
      'error.invalid-token-or-expired-or-not-verified',
    ],
  ])('shows an error and opens the home page after %s', async (_, query, mockFailure, messageKey) => {
    mockFailure();
    await openPage(query);
    expect(showMessage.mock.calls).toEqual([['error.label', messageKey, { error: true }]]);
    expect(replacePage.mock.calls).toEqual([['/home']]);
  });
});
