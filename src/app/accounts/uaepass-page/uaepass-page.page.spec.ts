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
import { HistoryService } from '../../common/navigation/history.service';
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

describe('The return from the national identity', () => {
  let isConfirmed: boolean;

  /** Opens the page; tells what it said, where it led and which marks of the sign-in it left. */
  const openCallbackPage = async (query: string, responses: Partial<Responses> = {}) => {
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
        { provide: HistoryService, useValue: { replacePage: (path: string) => openedPages.push(path) } },
        {
          provide: CommonService,
          useValue: {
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
    // the page may be drawn twice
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

  it('opens the account that carries the identity', async () => {
    pendingProfile.set(person as never);
    const { messages, openedPages, requests, remainingKeys } = await openCallbackPage('?code=AB12&error=none');
    // the sign-in itself leads on
    expect([messages, openedPages]).toEqual([[], []]);
    expect(requests).toEqual([{ code: 'AB12' }, 'provider token', { email: 'a@b.org', uuid: 'u-1' }]);
    expect(remainingKeys).toEqual(['uaepassType', 'uaepassSource']);
    expect([localStorage.getItem('loggedInByUAEPASS'), pendingProfile.get()]).toEqual(['true', null]);
  });

  it.each([
    [true, '/sign-in-uaepass'],
    [false, '/register/uaepass'],
  ])('lets an identity without an account be linked (%s) or registered', async (response, next) => {
    isConfirmed = response;
    const { messages, openedPages, remainingKeys } = await openCallbackPage('?code=AB12', { token: of({}) });
    expect([messages, openedPages, remainingKeys]).toEqual([
      ['uaepass.message.message-body'],
      [next],
      ['uaepassSource'],
    ]);
    const expectedProfile = { firstnameEN: 'Hassan', email: 'a@b.org', uuid: 'u-1', nationality: 'JOR' };
    expect({ ...pendingProfile.get() }).toEqual(expectedProfile);
    expect(sessionStorage.getItem('uaepassuserinfo')).not.toContain('idCardNumber');
    // it waits only for the person who brought it
    expect(localStorage.getItem('uaepassuserinfo')).toBeNull();
    vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() + 900_000);
    expect(pendingProfile.get()).toBeNull();
  });

  it.each<[string, string, Partial<Responses>, string, string[]]>([
    ['a refusal', '?error=access_denied', {}, 'generic-error.uaepasscanceled', []],
    ['a failed exchange', '?code=1', { exchange: failure }, 'generic-error.text', ['uaepassLoading', 'uaepassSource']],
    [
      'a failed reading',
      '?code=1',
      { information: failure },
      'generic-error.text',
      ['uaepassLoading', 'uaepassSource'],
    ],
    ['nobody', '?code=1', { information: of({}) }, 'generic-error.text', ['uaepassLoading', 'uaepassSource']],
    ['a failed sign-in', '?code=1', { token: failure }, 'generic-error.text', ['uaepassSource']],
    [
      'a refused sign-in',
      '?code=1',
      { token: throwException('', 400, '', {}) },
      'error.invalid-token-or-expired-or-not-verified',
      ['uaepassSource'],
    ],
  ])('leads home after %s', async (_, query, responses, message, expectedKeys) => {
    const { messages, openedPages, remainingKeys } = await openCallbackPage(query, responses);
    expect([messages, openedPages, remainingKeys]).toEqual([[message], ['/home'], expectedKeys]);
  });

  it('only waits without an answer', async () => {
    const { messages, openedPages, requests } = await openCallbackPage('');
    expect([messages, openedPages, requests]).toEqual([[], [], []]);
  });
});
