import { provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { take } from 'rxjs';
import { LookupQuery, LookupsClient } from '../api/lookups';
import { OptionItem } from '../api/shared';
import { LanguageService } from './language.service';
import { responseCacheInterceptor } from './response-cache';

describe('responseCacheInterceptor', () => {
  const jordan = { value: '7', label: 'Jordan' };
  let http: HttpTestingController;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(withInterceptors([responseCacheInterceptor])),
        provideHttpClientTesting(),
        provideTranslateService(),
      ],
    });
    http = TestBed.inject(HttpTestingController);
  });
  afterEach(() => {
    vi.useRealTimers();
    http.verify();
  });

  const loadOptions = (entityName = 'qz_nationality') => {
    const result: { list?: OptionItem[] | null; failed?: true } = {};
    const subscription = TestBed.inject(LookupsClient)
      .getLookups(new LookupQuery({ entityName }))
      .subscribe({ next: (list) => (result.list = list), error: () => (result.failed = true) });
    return Object.assign(result, { leave: () => subscription.unsubscribe() });
  };
  const expectRequest = () => http.expectOne(() => true);

  it('loads a list once per day and language, and returns separate copies to all callers', () => {
    const [first, second] = [loadOptions(), loadOptions()];
    first.leave();
    expectRequest().flush([jordan]);
    expect([first.list, second.list]).toEqual([undefined, [jordan]]);
    second.list![0].label = 'changed';
    second.list!.pop();
    expect(loadOptions().list).toEqual([jordan]);

    vi.useFakeTimers({ now: Date.now() + 86_400_000 });
    loadOptions();
    expectRequest().flush([jordan]);

    TestBed.inject(LanguageService).languageSubject.next('en');
    loadOptions();
    expectRequest().flush([]);
    for (const _ of [1, 2]) {
      loadOptions('qz_mosque');
      expectRequest().flush([jordan]);
    }
  });

  it('keeps the list if the caller unsubscribes as soon as it has received it', () => {
    const firstCall = TestBed.inject(LookupsClient).getLookups(new LookupQuery({ entityName: 'qz_nationality' }));
    firstCall.pipe(take(1)).subscribe();
    expectRequest().flush([jordan]);
    expect(loadOptions().list).toEqual([jordan]);
  });

  it('repeats the call after an error, an empty list, an HTML page instead of data, or a cancelled call', () => {
    const [one, other] = [loadOptions(), loadOptions()];
    expectRequest().flush('', { status: 502, statusText: 'Bad Gateway' });
    expect([one.failed, other.failed]).toEqual([true, true]);
    for (const nothing of [null, []]) {
      loadOptions();
      expectRequest().flush(nothing);
    }
    loadOptions();
    expectRequest().flush('<!doctype html>', { headers: { 'Content-Type': 'text/html' } });
    const cancelledCall = loadOptions();
    const request = expectRequest();
    cancelledCall.leave();
    expect(request.cancelled).toBe(true);
    const last = loadOptions();
    expectRequest().flush([jordan]);
    expect([last.list, loadOptions().list]).toEqual([[jordan], [jordan]]);
  });
});
