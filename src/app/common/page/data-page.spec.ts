import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { of, Subject } from 'rxjs';
import { CommonService } from '../common.service';
import { DataPage, DataTab } from './data-page';

const DAY = 86_400_000;

class TestRequest extends Subject<string> {
  constructor(readonly name: string) {
    super();
  }
}

class TestPage extends DataPage {
  readonly requests: TestRequest[] = [];
  readonly errors: string[] = [];
  readonly rows = this.createLoader(
    () => this.createRequest('rows'),
    () => this.errors.push('rows'),
  );
  readonly details = this.createLoader((id: string) => {
    if (!id) throw new Error('missing');
    return this.createRequest(id);
  });

  protected load() {
    this.rows.load();
  }

  private createRequest(about: string) {
    const testRequest = new TestRequest(about);
    this.requests.push(testRequest);
    return testRequest;
  }
}

@Component({ template: '' })
class TestPart extends TestPage {}

@Component({ template: '' })
class TestTab extends DataTab {
  readonly language = this.createLoader(() => of(this.translate.getCurrentLang()));

  protected load() {
    this.language.load();
  }
}

describe('DataPage', () => {
  const overlay = { showLoader: false, showGenericError: vi.fn() };
  let page: TestPage;
  const getRequestNames = () => page.requests.map(({ name }) => name);

  afterEach(() => vi.useRealTimers());
  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: CommonService, useValue: overlay }],
    });
    page = TestBed.runInInjectionContext(() => new TestPage());
    page.ionViewWillEnter();
  });

  it('asks at every entry and language change, and keeps the answer to the newest question', () => {
    TestBed.inject(TranslateService).use('en');
    const [first, second] = page.requests;
    second.next('new');
    first.next('old');
    expect(page.rows.value()).toBe('new');

    page.ionViewWillLeave();
    TestBed.inject(TranslateService).use('ar');
    page.ionViewWillEnter();
    expect(getRequestNames()).toEqual(['rows', 'rows', 'rows']);
    expect(page.rows.isLoading()).toBe(true);
    page.requests[2].error('no connection');
    expect([page.rows.value(), page.rows.isLoading(), page.errors]).toEqual(['new', false, ['rows']]);

    page.rows.load();
    page.requests[3].complete();
    expect([page.rows.value(), page.rows.isLoading()]).toEqual(['new', false]);
  });

  it('asks again on return what leaving has cut off, and only that', () => {
    page.details.load('7');
    page.ionViewWillLeave();
    page.requests[1].next('late');
    expect([page.details.value(), page.details.isLoading()]).toEqual([undefined, false]);

    page.ionViewWillEnter();
    expect(getRequestNames()).toEqual(['rows', '7', 'rows', '7']);
    page.requests[3].next('seven');
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    expect(getRequestNames().slice(4)).toEqual(['rows']);
  });

  it('asks only on return what it is told to ask meanwhile, and never what was dropped', () => {
    page.details.load('7');
    page.ionViewWillLeave();
    page.details.load('8');
    expect([getRequestNames(), page.details.isLoading()]).toEqual([['rows', '7'], false]);
    page.ionViewWillEnter();
    expect(getRequestNames().slice(2)).toEqual(['rows', '8']);

    page.details.cancel();
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    expect(getRequestNames().slice(4)).toEqual(['rows']);
  });

  it('says that what somebody has pressed for has failed, where the earlier answer still stands', () => {
    const { rows } = page;
    const fail = () => page.requests.at(-1)!.error('no connection');
    rows.load().showErrorOnFailure();
    fail();
    rows.load();
    page.requests.at(-1)!.next('first');
    rows.load();
    fail();
    rows.load().showErrorOnFailure();
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    fail();
    expect(overlay.showGenericError).not.toHaveBeenCalled();

    rows.load().showErrorOnFailure();
    fail();
    rows.load().showErrorOnFailure();
    page.requests.at(-1)!.complete();
    expect([rows.value(), overlay.showGenericError.mock.calls.length]).toEqual(['first', 2]);
  });

  it('renews what is on show without hiding it, and holds up no newer question', () => {
    const { details } = page;
    details.refresh();
    details.load('7');
    page.requests.at(-1)!.next('seven');
    details.refresh();
    expect([getRequestNames().slice(1), details.isLoading()]).toEqual([['7', '7'], false]);
    page.requests.at(-1)!.next('seven again');
    details.load('8');
    details.refresh();
    expect([getRequestNames().slice(3), details.value()]).toEqual([['8'], 'seven again']);
  });

  it('reads again what every press has changed, and shows what the newest one has brought', () => {
    const { details } = page;
    details.load('7');
    page.requests[1].next('seven');
    details.refreshAfterChange();
    details.refreshAfterChange();
    details.refresh();
    page.requests[3].next('changed twice');
    page.requests[2].next('changed once');
    expect([getRequestNames().slice(1), details.value()]).toEqual([['7', '7', '7'], 'changed twice']);

    details.load('8');
    details.refreshAfterChange();
    page.requests[4].error('no connection');
    details.refreshAfterChange();
    expect(getRequestNames().slice(4), 'what is on show, and no newer question twice').toEqual(['8', '7']);
  });

  it('asks again when the person comes back: for what has failed, and on another day for all', () => {
    const goOnline = () => window.dispatchEvent(new Event('online'));
    page.details.load('7');
    page.requests[1].next('seven');
    goOnline();
    expect(getRequestNames(), 'one is on its way, the other there').toEqual(['rows', '7']);
    page.requests[0].error('no connection');
    for (const _ of [1, 2]) {
      goOnline();
      goOnline();
      page.requests.at(-1)!.error('no connection');
    }
    expect([getRequestNames().slice(2), page.errors], 'nobody hears of it twice').toEqual([['rows', 'rows'], ['rows']]);
    page.rows.cancel();
    goOnline();
    expect(getRequestNames(), 'what was dropped').toHaveLength(4);

    vi.useFakeTimers({ now: Date.now() + DAY });
    goOnline();
    expect([getRequestNames().slice(4), page.details.isLoading()]).toEqual([['7'], false]);
    page.requests[4].next('seven');
    goOnline();
    page.ionViewWillLeave();
    vi.advanceTimersByTime(DAY);
    goOnline();
    expect(getRequestNames()).toHaveLength(5);
  });

  it('asks again for all when it is chosen where it is on show, or touched on another day', async () => {
    const router = TestBed.inject(Router);
    page.rows.cancel();
    page.details.load('7');
    page.requests[1].next('seven');
    await router.navigateByUrl('/');
    expect(getRequestNames().slice(2)).toEqual(['7']);
    page.requests[2].next('seven');

    vi.useFakeTimers();
    const moveMouse = () => document.dispatchEvent(new Event('mousemove'));
    for (const passed of [0, DAY, 0]) {
      vi.advanceTimersByTime(passed);
      moveMouse();
    }
    expect(getRequestNames().slice(3)).toEqual(['7']);
    page.requests[3].next('seven');
    page.details.value.set(undefined);
    vi.advanceTimersByTime(DAY);
    moveMouse();
    expect(getRequestNames(), 'nothing is on show').toHaveLength(4);
  });

  it('is left and returned to with the page around it, as a part of that', async () => {
    const { componentInstance: part, nativeElement: element } = TestBed.createComponent(TestPart);
    const tab = TestBed.createComponent(TestTab);
    const parentPage = Object.assign(document.createElement('div'), { className: 'ion-page' });
    document.body.appendChild(parentPage).append(element, tab.nativeElement);
    const dispatch = (event: string, target = parentPage) => target.dispatchEvent(new Event(event));
    tab.detectChanges();
    part.details.load('7');
    dispatch('ionViewWillLeave', document.body as HTMLDivElement);
    expect(part.details.isLoading()).toBe(true);
    dispatch('ionViewWillLeave');
    expect(part.details.isLoading()).toBe(false);
    TestBed.inject(TranslateService).use('en');
    expect(tab.componentInstance.language.value()).toBeNull();
    dispatch('ionViewWillEnter');
    part.details.load('8');
    await Promise.resolve();
    expect(tab.componentInstance.language.value()).toBe('en');
    expect(part.requests.map(({ name }) => name)).toEqual(['7', '8']);
  });

  it('goes on asking where loading has gone wrong', () => {
    page.ionViewWillLeave();
    page['load'] = () => {
      throw new Error('missing');
    };
    expect(() => page.ionViewWillEnter()).toThrow();
    page.details.load('7');
    expect(getRequestNames().at(-1)).toBe('7');
  });

  it('takes a call that cannot be made for a failed one', () => {
    page.details.load('');
    expect(page.details.isLoading()).toBe(false);
  });

  it('forgets the question once the page is left', async () => {
    const [sent, failed, late] = ['sent', 'failed', 'late'].map((about) => new TestRequest(about));
    const results = [page.firstValueUntilLeave(sent), page.firstValueUntilLeave(failed)];
    sent.next('done');
    failed.error('no connection');
    expect(await Promise.all(results)).toEqual(['done', undefined]);

    const onResult = vi.fn();
    page.firstValueUntilLeave(late).then(onResult);
    page.ionViewWillLeave();
    late.next('done');
    await Promise.resolve();
    expect(onResult).not.toHaveBeenCalled();
  });

  it('hears the language once, however often it is entered', () => {
    page.ionViewWillEnter();
    page.ionViewWillEnter();
    const before = page.requests.length;
    TestBed.inject(TranslateService).use('en');
    expect(page.requests.length).toBe(before + 1);
  });

  it('does one thing at a press, until that has ended or the page is left', async () => {
    const actions: (() => void)[] = [];
    const runAction = () => page['runExclusive'](() => new Promise<void>((resolve) => actions.push(resolve)));
    const first = runAction();
    runAction();
    expect(actions.length).toBe(1);
    actions[0]();
    await first;
    runAction();
    page.ionViewWillLeave();
    runAction();
    expect(actions.length).toBe(3);
    overlay.showLoader = true;
    page.ionViewWillLeave();
    runAction();
    expect(actions.length).toBe(3);
  });
});
