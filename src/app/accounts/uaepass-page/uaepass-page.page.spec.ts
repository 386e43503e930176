import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { Observable, of, throwError } from 'rxjs';
import { AuthClient } from '../../api/auth';
import { throwException } from '../../api/core';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { pendingProfile } from '../identity-profile';
import { UaepassPagePage } from './uaepass-page.page';

const failure = throwError(() => new Error());
const person = { uuid: 'u-1', email: 'a@b.org', nationalityEN: 'JOR', firstnameEN: 'Hassan', idCardNumber: '7' };

interface Responses {
  exchange: Observable<unknown>;
  information: Observable<unknown>;
  token: Observable<unknown>;
}
const successfulResponses: Responses = {
  exchange: of({ access_Token: 'provider token' }),
  information: of(person),
  token: of({ access_Token: 'app token' }),
};

describe('UaepassPagePage', () => {
  let isConfirmed: boolean;

  /**
   * Opens the callback page. Returns its messages, the opened pages, the sent requests and the remaining storage keys.
   */
  const openSignInCallbackPage = async (query: string, responses: Partial<Responses> = {}) => {
    const { exchange, information, token } = { ...successfulResponses, ...responses };
    const messages: string[] = [];
    const openedPages: string[] = [];
    const requests: unknown[] = [];
    const mockResponse = (response: Observable<unknown>) => (request: unknown) => {
      requests.push(request);
      return response;
    };
    const stored = { uaepassLoading: 'isLoading', uaepassType: 'Portal', uaepassSource: '/wanted' };
    Object.entries(stored).forEach(([key, value]) => localStorage.setItem(key, value));

    TestBed.configureTestingModule({
      providers: [
        provideLocationMocks(),
        { provide: Router, useValue: { parseUrl: parseQuery } },
        {
          provide: AuthClient,
          useValue: { loginByUaePass: mockResponse(exchange), obtainAuthenticatedUserInfo: mockResponse(information) },
        },
        { provide: AuthService, useValue: { loginUsingUAEPass: mockResponse(token) } },
        {
          provide: CommonService,
          useValue: {
            replacePage: (path: string) => openedPages.push(path),
            getLoginUserInfoObject: ({ email, uuid }: typeof person) => ({ email, uuid }),
            removeLocalStorageKey: (key: string) => localStorage.removeItem(key),
            setLocalStorage: (key: string, value: string) => localStorage.setItem(key, value),
          },
        },
        {
          provide: DialogService,
          useValue: {
            showMessage: async (_: string, message: string) => {
              messages.push(message);
              return isConfirmed ? 'onConfirm' : undefined;
            },
          },
        },
      ],
    });
    TestBed.inject(Location).go(`/authstate${query}`);
    // The app may create the page twice for the same response.
    for (const page of [0, 1].map(() => TestBed.runInInjectionContext(() => new UaepassPagePage())))
      page.ionViewWillEnter();
    await new Promise((resolve) => setTimeout(resolve));
    const remainingKeys = Object.keys(stored).filter((key) => localStorage.getItem(key) !== null);
    return { messages, openedPages, requests, remainingKeys };
  };

  const parseQuery = (url: string) => ({ queryParams: Object.fromEntries(new URLSearchParams(url.split('?')[1])) });

  beforeEach(() => {
    isConfirmed = false;
    localStorage.clear();
  });

  it('signs the user in if the identity is linked to an account', async () => {
    pendingProfile.store(person as never);
    const { messages, openedPages, requests, remainingKeys } = await openSignInCallbackPage('?code=AB12&error=none');
    // `AuthService` opens the next page, not the callback page.
    expect([messages, openedPages]).toEqual([[], []]);
    expect(requests).toEqual([{ code: 'AB12' }, 'provider token', { email: 'a@b.org', uuid: 'u-1' }]);
    expect(remainingKeys).toEqual(['uaepassType', 'uaepassSource']);
    expect([localStorage.getItem('loggedInByUAEPASS'), pendingProfile.restore()]).toEqual(['true', null]);
  });

  it.each([
    [true, '/sign-in-uaepass'],
    [false, '/register/uaepass'],
  ])(
    'asks users without a linked account whether they want to link an account or register: %s opens %s',
    async (response, next) => {
      isConfirmed = response;
      const { messages, openedPages, remainingKeys } = await openSignInCallbackPage('?code=AB12', { token: of({}) });
      expect([messages, openedPages, remainingKeys]).toEqual([
        ['uaepass.message.message-body'],
        [next],
        ['uaepassSource'],
      ]);
      const expectedProfile = { firstnameEN: 'Hassan', email: 'a@b.org', uuid: 'u-1', nationality: 'JOR' };
      expect({ ...pendingProfile.restore() }).toEqual(expectedProfile);
      expect(sessionStorage.getItem('uaepassuserinfo')).not.toContain('idCardNumber');
      // Other browser tabs must not read the profile.
      expect(localStorage.getItem('uaepassuserinfo')).toBeNull();
      vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() + 900_000);
      expect(pendingProfile.restore()).toBeNull();
    },
  );

  it.each<[string, string, Partial<Responses>, string, string[]]>([
    ['a cancelled sign-in', '?error=access_denied', {}, 'generic-error.uaepasscanceled', []],
    [
      'a failed token request',
      '?code=1',
      { exchange: failure },
      'generic-error.text',
      ['uaepassLoading', 'uaepassSource'],
    ],
    [
      'a failed profile request',
      '?code=1',
      { information: failure },
      'generic-error.text',
      ['uaepassLoading', 'uaepassSource'],
    ],
    [
      'a profile without an ID',
      '?code=1',
      { information: of({}) },
      'generic-error.text',
      ['uaepassLoading', 'uaepassSource'],
    ],
    ['a failed sign-in', '?code=1', { token: failure }, 'generic-error.text', ['uaepassSource']],
    [
      'a rejected sign-in',
      '?code=1',
      { token: throwException('', 400, '', {}) },
      'error.invalid-token-or-expired-or-not-verified',
      ['uaepassSource'],
    ],
  ])('shows an error and opens the home page after %s', async (_, query, responses, message, expectedKeys) => {
    const { messages, openedPages, remainingKeys } = await openSignInCallbackPage(query, responses);
    expect([messages, openedPages, remainingKeys]).toEqual([[message], ['/home'], expectedKeys]);
  });

  it('sends no request if the URL has neither a code nor an error', async () => {
    const { messages, openedPages, requests } = await openSignInCallbackPage('');
    expect([messages, openedPages, requests]).toEqual([[], [], []]);
  });
});
