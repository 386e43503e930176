/*
 * Sends lookups through the interceptor to a fake back office and checks when a question is
 * shared, repeated or cancelled. Each `asked()` stands for one real request, so an `ask()` without
 * it must have been served from a kept answer.
 */
import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { LookupQuery, LookupsClient } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { LanguageService } from './language.service';
import { lastingAnswers } from './lasting-answers';

describe('Answers that hardly change', () => {
  const jordan = { value: '7', label: 'Jordan' };
  let http: HttpTestingController;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptors([lastingAnswers])),
        provideHttpClientTesting(),
        provideTranslateService(),
      ],
    });
    http = TestBed.inject(HttpTestingController);
  });
  afterEach(() => {
    vi.useRealTimers();
    // Fails if a request is still open, which exposes an unexpected repeat.
    http.verify();
  });

  // Returns the same object that the subscription fills, so `list` and `failed` appear on it
  // later.
  const ask = (entityName = 'qz_nationality') => {
    const heard: { list?: OptionItem[] | null; failed?: true } = {};
    const running = TestBed.inject(LookupsClient)
      .getLookups(new LookupQuery({ entityName }))
      .subscribe({ next: (list) => (heard.list = list), error: () => (heard.failed = true) });
    return Object.assign(heard, { leave: () => running.unsubscribe() });
  };
  // Fails unless exactly one request is open, which proves that two callers share it.
  const asked = () => http.expectOne(() => true);

  it('serve a visit of one day in each language, and nobody changes what another one gets', () => {
    const [first, second] = [ask(), ask()];
    // The second caller still waits, so the request goes on.
    first.leave();
    asked().flush([jordan]);
    expect([first.list, second.list]).toEqual([undefined, [jordan]]);
    second.list![0].label = 'changed';
    second.list!.pop();
    expect(ask().list).toEqual([jordan]);

    // 86,400,000 ms is one day, so the date text changes and the kept questions are cleared.
    vi.useFakeTimers({ now: Date.now() + 86_400_000 });
    ask();
    asked().flush([jordan]);

    TestBed.inject(LanguageService).languageSubject.next('en');
    ask();
    asked().flush([]);
    // Both rounds need a request, so answers for this entity are not kept.
    for (const _ of [1, 2]) {
      ask('qz_mosque');
      asked().flush([jordan]);
    }
  });

  it('are asked for anew after a failure, an empty answer, a page in their place, or a question that was given up', () => {
    const [one, other] = [ask(), ask()];
    asked().flush('', { status: 502, statusText: 'Bad Gateway' });
    expect([one.failed, other.failed]).toEqual([true, true]);
    for (const nothing of [null, []]) {
      ask();
      asked().flush(nothing);
    }
    ask();
    asked().flush('<!doctype html>', { headers: { 'Content-Type': 'text/html' } });
    const left = ask();
    const question = asked();
    // Nobody else waits, so leaving cancels the request. The next caller starts a new one.
    left.leave();
    expect(question.cancelled).toBe(true);
    const last = ask();
    asked().flush([jordan]);
    expect([last.list, ask().list]).toEqual([[jordan], [jordan]]);
  });
});
