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
import { waitingProfile } from '../identity-profile';
import { UaepassPagePage } from './uaepass-page.page';

const failure = throwError(() => new Error());
const person = { uuid: 'u-1', email: 'a@b.org', nationalityEN: 'JOR', firstnameEN: 'Hassan', idCardNumber: '7' };

interface Answers {
  exchange: Observable<unknown>;
  information: Observable<unknown>;
  token: Observable<unknown>;
}
const approved: Answers = {
  exchange: of({ access_Token: 'provider token' }),
  information: of(person),
  token: of({ access_Token: 'app token' }),
};

describe('The return from the national identity', () => {
  let confirmed: boolean;

  /** Opens the page; tells what it said, where it led and which marks of the sign-in it left. */
  const comeBack = async (query: string, answers: Partial<Answers> = {}) => {
    const { exchange, information, token } = { ...approved, ...answers };
    const said: string[] = [];
    const opened: string[] = [];
    const asked: unknown[] = [];
    const ask = (answer: Observable<unknown>) => (question: unknown) => {
      asked.push(question);
      return answer;
    };
    const stored = { uaepassLoading: 'isLoading', uaepassType: 'Portal', uaepassSource: '/wanted' };
    Object.entries(stored).forEach(([key, value]) => localStorage.setItem(key, value));

    TestBed.configureTestingModule({
      providers: [
        provideLocationMocks(),
        { provide: Router, useValue: { parseUrl: parse } },
        {
          provide: AuthClient,
          useValue: { loginByUaePass: ask(exchange), obtainAuthenticatedUserInfo: ask(information) },
        },
        { provide: AuthService, useValue: { loginUsingUAEPass: ask(token) } },
        { provide: HistoryService, useValue: { replace: (path: string) => opened.push(path) } },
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
            message: async (_: string, message: string) => {
              said.push(message);
              return confirmed ? 'onConfirm' : undefined;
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
    const left = Object.keys(stored).filter((key) => localStorage.getItem(key) !== null);
    return { said, opened, asked, left };
  };

  const parse = (url: string) => ({ queryParams: Object.fromEntries(new URLSearchParams(url.split('?')[1])) });

  beforeEach(() => {
    confirmed = false;
    localStorage.clear();
  });

  it('opens the account that carries the identity', async () => {
    waitingProfile.set(person as never);
    const { said, opened, asked, left } = await comeBack('?code=AB12&error=none');
    // the sign-in itself leads on
    expect([said, opened]).toEqual([[], []]);
    expect(asked).toEqual([{ code: 'AB12' }, 'provider token', { email: 'a@b.org', uuid: 'u-1' }]);
    expect(left).toEqual(['uaepassType', 'uaepassSource']);
    expect([localStorage.getItem('loggedInByUAEPASS'), waitingProfile.get()]).toEqual(['true', null]);
  });

  it.each([
    [true, '/sign-in-uaepass'],
    [false, '/register/uaepass'],
  ])('lets an identity without an account be linked (%s) or registered', async (answer, next) => {
    confirmed = answer;
    const { said, opened, left } = await comeBack('?code=AB12', { token: of({}) });
    expect([said, opened, left]).toEqual([['uaepass.message.message-body'], [next], ['uaepassSource']]);
    const told = { firstnameEN: 'Hassan', email: 'a@b.org', uuid: 'u-1', nationality: 'JOR' };
    expect({ ...waitingProfile.get() }).toEqual(told);
    expect(sessionStorage.getItem('uaepassuserinfo')).not.toContain('idCardNumber');
    // it waits only for the person who brought it
    expect(localStorage.getItem('uaepassuserinfo')).toBeNull();
    vi.spyOn(Date, 'now').mockReturnValueOnce(Date.now() + 900_000);
    expect(waitingProfile.get()).toBeNull();
  });

  it.each<[string, string, Partial<Answers>, string, string[]]>([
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
  ])('leads home after %s', async (_, query, answers, message, marks) => {
    const { said, opened, left } = await comeBack(query, answers);
    expect([said, opened, left]).toEqual([[message], ['/home'], marks]);
  });

  it('only waits without an answer', async () => {
    const { said, opened, asked } = await comeBack('');
    expect([said, opened, asked]).toEqual([[], [], []]);
  });
});
