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

  protected loadPageData() {
    this.rows.load();
  }

  private createRequest(name: string) {
    const testRequest = new TestRequest(name);
    this.requests.push(testRequest);
    return testRequest;
  }
}

@Component({ template: '' })
class TestComponent extends TestPage {}

@Component({ template: '' })
class TestTab extends DataTab {
  readonly language = this.createLoader(() => of(this.translate.getCurrentLang()));

  protected loadPageData() {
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

  it('loads data whenever the user enters the page or changes the language, and ignores stale responses', () => {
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

  it('repeats only those API calls that were cancelled when the user left the page', () => {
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

  it('makes the API calls of a hidden page when the user returns, and never repeats a call after cancel()', () => {
    page.details.load('7');
    page.ionViewWillLeave();
    page.details.load('8');
    expect([getRequestNames(), page.details.isLoading()]).toEqual([['rows', '7'], false]);
    page.ionViewWillEnter();
    expect(getRequestNames().slice(2)).toEqual(['rows', '8']);

    page.details.cancelCall();
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    expect(getRequestNames().slice(4)).toEqual(['rows']);
  });

  it('shows an error message if a call after a user action fails while the old value stays visible', () => {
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

  it('refreshes the visible value in the background, unless another API call is running', () => {
    const { details } = page;
    details.refreshValue();
    details.load('7');
    page.requests.at(-1)!.next('seven');
    details.refreshValue();
    expect([getRequestNames().slice(1), details.isLoading()]).toEqual([['7', '7'], false]);
    page.requests.at(-1)!.next('seven again');
    details.load('8');
    details.refreshValue();
    expect([getRequestNames().slice(3), details.value()]).toEqual([['8'], 'seven again']);
  });

  it('reloads the value after every change and ignores the response of the previous reload', () => {
    const { details } = page;
    details.load('7');
    page.requests[1].next('seven');
    details.reloadAfterDataChange();
    details.reloadAfterDataChange();
    details.refreshValue();
    page.requests[3].next('changed twice');
    page.requests[2].next('changed once');
    expect([getRequestNames().slice(1), details.value()]).toEqual([['7', '7', '7'], 'changed twice']);

    details.load('8');
    details.reloadAfterDataChange();
    page.requests[4].error('no connection');
    details.reloadAfterDataChange();
    expect(getRequestNames().slice(4), 'reloads the visible value, but does not repeat the newer call').toEqual([
      '8',
      '7',
    ]);
  });

  it('repeats failed calls when the device is online again, and reloads all data on another day', () => {
    const goOnline = () => window.dispatchEvent(new Event('online'));
    page.details.load('7');
    page.requests[1].next('seven');
    goOnline();
    expect(getRequestNames(), 'one call is running, and the other one has succeeded').toEqual(['rows', '7']);
    page.requests[0].error('no connection');
    for (const _ of [1, 2]) {
      goOnline();
      goOnline();
      page.requests.at(-1)!.error('no connection');
    }
    expect([getRequestNames().slice(2), page.errors], 'the error callback runs only once').toEqual([
      ['rows', 'rows'],
      ['rows'],
    ]);
    page.rows.cancelCall();
    goOnline();
    expect(getRequestNames(), 'a cancelled call is not repeated').toHaveLength(4);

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

  it('reloads all data when the user opens the current URL again or becomes active on another day', async () => {
    const router = TestBed.inject(Router);
    page.rows.cancelCall();
    page.details.load('7');
    page.requests[1].next('seven');
    await router.navigateByUrl('/');
    expect(getRequestNames().slice(2)).toEqual(['7']);
    page.requests[2].next('seven');

    vi.useFakeTimers();
    const moveMouse = () => document.dispatchEvent(new Event('mousemove'));
    for (const passedTime of [0, DAY, 0]) {
      vi.advanceTimersByTime(passedTime);
      moveMouse();
    }
    expect(getRequestNames().slice(3)).toEqual(['7']);
    page.requests[3].next('seven');
    page.details.value.set(undefined);
    vi.advanceTimersByTime(DAY);
    moveMouse();
    expect(getRequestNames(), 'there is no visible value to reload').toHaveLength(4);
  });

  it('pauses the API calls of a component while the page that contains it is hidden', async () => {
    const { componentInstance: component, nativeElement: element } = TestBed.createComponent(TestComponent);
    const tab = TestBed.createComponent(TestTab);
    const parentPage = Object.assign(document.createElement('div'), { className: 'ion-page' });
    document.body.appendChild(parentPage).append(element, tab.nativeElement);
    const dispatch = (event: string, target = parentPage) => target.dispatchEvent(new Event(event));
    tab.detectChanges();
    component.details.load('7');
    dispatch('ionViewWillLeave', document.body as HTMLDivElement);
    expect(component.details.isLoading()).toBe(true);
    dispatch('ionViewWillLeave');
    expect(component.details.isLoading()).toBe(false);
    TestBed.inject(TranslateService).use('en');
    expect(tab.componentInstance.language.value()).toBeNull();
    dispatch('ionViewWillEnter');
    component.details.load('8');
    await Promise.resolve();
    expect(tab.componentInstance.language.value()).toBe('en');
    expect(component.requests.map(({ name }) => name)).toEqual(['7', '8']);
  });

  it('continues to make API calls after load() has thrown an error', () => {
    page.ionViewWillLeave();
    page['loadPageData'] = () => {
      throw new Error('missing');
    };
    expect(() => page.ionViewWillEnter()).toThrow();
    page.details.load('7');
    expect(getRequestNames().at(-1)).toBe('7');
  });

  it('treats an exception in the call function as a failed call', () => {
    page.details.load('');
    expect(page.details.isLoading()).toBe(false);
  });

  it('resolves firstValueUntilLeave() with the response, or with undefined after an error, but never after the user has left the page', async () => {
    const [sent, failed, late] = ['sent', 'failed', 'late'].map((name) => new TestRequest(name));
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

  it('reloads the data only once per language change, even if the user has entered the page several times', () => {
    page.ionViewWillEnter();
    page.ionViewWillEnter();
    const before = page.requests.length;
    TestBed.inject(TranslateService).use('en');
    expect(page.requests.length).toBe(before + 1);
  });

  it('ignores an action while another one is running, until the user leaves the page', async () => {
    const actions: (() => void)[] = [];
    const runAction = () =>
      page['runUnlessActionIsRunning'](() => new Promise<void>((resolve) => actions.push(resolve)));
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
