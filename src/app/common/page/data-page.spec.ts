import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { PlatformService } from '../../device/platform.service';
import { CommonService } from '../common.service';
import { DataLoader, DataPage, DataTab } from './data-page';

/** Records the calls of a loader, so that a test can respond to each of them. */
function recordCalls<T>() {
  const calls: { args: unknown[]; response: Subject<T> }[] = [];
  const createCall = (...args: unknown[]) => {
    const response = new Subject<T>();
    calls.push({ args, response });
    return response;
  };
  return { calls, createCall };
}

describe('DataLoader', () => {
  it('clears the value for other arguments or another language, and keeps it for the same ones', () => {
    const language = signal('ar');
    const { calls, createCall } = recordCalls<string>();
    const loader = new DataLoader((region: { id: string }) => createCall(region), language);
    loader.load({ id: '7' });
    calls[0].response.next('seven');
    loader.load({ id: '7' });
    expect([loader.value(), loader.state()]).toEqual(['seven', 'loading']);
    calls[1].response.error('no connection');
    expect([loader.value(), loader.state()]).toEqual(['seven', 'failed']);
    loader.load({ id: '8' });
    expect([loader.value(), loader.args()]).toEqual([undefined, [{ id: '8' }]]);
    calls[2].response.next('eight');
    language.set('en');
    loader.reload();
    expect(loader.value()).toBeUndefined();
  });

  it('ignores the response of an earlier call, and resolves when each call has ended', async () => {
    const { calls, createCall } = recordCalls<string>();
    const loader = new DataLoader(createCall as (id: string) => Subject<string>);
    const loads = ['old', 'new'].map((id) => loader.load(id));
    calls[1].response.next('new');
    calls[0].response.next('old');
    await Promise.all(loads);
    expect(loader.value()).toBe('new');

    const failedLoad = loader.reload();
    calls[2].response.error('no connection');
    await failedLoad;
    const cancelledLoad = loader.load('late');
    loader.clear();
    await cancelledLoad;
    calls[3].response.next('late');
    expect([loader.value(), loader.args(), loader.state()]).toEqual([undefined, undefined, 'idle']);
    await loader.reload();
    expect(calls.length, 'there is no call to repeat').toBe(4);
  });

  it('treats an exception in the call function as a failed call', async () => {
    const loader = new DataLoader(() => {
      throw new Error('missing');
    });
    await loader.load();
    expect(loader.state()).toBe('failed');
  });
});

const { calls, createCall } = recordCalls<string>();

class TestPage extends DataPage {
  readonly rows = this.createLoader(() => createCall('rows'));

  protected loadPageData() {
    this.rows.load();
  }
}

@Component({ template: '' })
class TestTab extends DataTab {
  readonly options = this.createLoader(() => createCall('options'));
  readonly details = this.createLoader(() => createCall('details'));

  protected loadPageData() {
    this.options.load();
    this.details.load();
  }

  protected override refreshPageData() {
    this.details.reload();
  }
}

describe('DataPage', () => {
  const resumeEvents = new Subject<void>();
  /** Runs an action and returns the calls that it has caused. */
  const getCallsDuring = (action: () => void) => {
    calls.length = 0;
    action();
    return calls.map(({ args }) => args[0]);
  };
  const changeLanguage = (language: string) => () => TestBed.inject(TranslateService).use(language);

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: CommonService, useValue: {} },
        { provide: PlatformService, useValue: { resumeEvents } },
      ],
    });
  });

  it('loads its data when the user enters the page, changes the language or returns to the app', () => {
    const page = TestBed.runInInjectionContext(() => new TestPage());
    expect(getCallsDuring(() => page.ionViewWillEnter())).toEqual(['rows']);
    expect(getCallsDuring(changeLanguage('en'))).toEqual(['rows']);
    expect(getCallsDuring(() => resumeEvents.next())).toEqual(['rows']);
    expect(getCallsDuring(() => window.dispatchEvent(new Event('online')))).toEqual(['rows']);

    page.ionViewWillLeave();
    expect(getCallsDuring(changeLanguage('ar')), 'while the page is hidden').toEqual([]);
    expect(
      getCallsDuring(() => resumeEvents.next()),
      'while the page is hidden',
    ).toEqual([]);
    expect(getCallsDuring(() => page.ionViewWillEnter())).toEqual(['rows']);
  });

  it('refreshes a component when the user returns to its page, and loads all its data in a new language', () => {
    const page = Object.assign(document.createElement('div'), { className: 'ion-page' });
    const dispatch = (event: string) => () => page.dispatchEvent(new Event(event));
    const fixture = TestBed.createComponent(TestTab);
    document.body.appendChild(page).append(fixture.nativeElement);
    expect(getCallsDuring(() => fixture.detectChanges())).toEqual(['options', 'details']);
    expect(getCallsDuring(dispatch('ionViewWillEnter')), 'on the first visit').toEqual([]);
    expect(getCallsDuring(dispatch('ionViewWillLeave'))).toEqual([]);
    expect(getCallsDuring(dispatch('ionViewWillEnter'))).toEqual(['details']);
    dispatch('ionViewWillLeave')();
    expect(getCallsDuring(changeLanguage('en'))).toEqual([]);
    expect(getCallsDuring(dispatch('ionViewWillEnter'))).toEqual(['options', 'details']);
    page.remove();
  });
});
