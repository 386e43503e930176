import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { of, Subject } from 'rxjs';
import { CommonService } from '../common.service';
import { DataPage, DataTab } from './data-page';

const DAY = 86_400_000;

class Question extends Subject<string> {
  constructor(readonly about: string) {
    super();
  }
}

class TestPage extends DataPage {
  readonly asked: Question[] = [];
  readonly failed: string[] = [];
  readonly rows = this.loads(
    () => this.question('rows'),
    () => this.failed.push('rows'),
  );
  readonly details = this.loads((id: string) => {
    if (!id) throw new Error('missing');
    return this.question(id);
  });

  protected load() {
    this.rows.ask();
  }

  private question(about: string) {
    const question = new Question(about);
    this.asked.push(question);
    return question;
  }
}

@Component({ template: '' })
class TestPart extends TestPage {}

@Component({ template: '' })
class TestTab extends DataTab {
  readonly language = this.loads(() => of(this.translate.getCurrentLang()));

  protected load() {
    this.language.ask();
  }
}

describe('DataPage', () => {
  const overlay = { showLoader: false, tellFailure: vi.fn() };
  let page: TestPage;
  const questions = () => page.asked.map(({ about }) => about);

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
    const [first, second] = page.asked;
    second.next('new');
    first.next('old');
    expect(page.rows.answer()).toBe('new');

    page.ionViewWillLeave();
    TestBed.inject(TranslateService).use('ar');
    page.ionViewWillEnter();
    expect(questions()).toEqual(['rows', 'rows', 'rows']);
    expect(page.rows.loading()).toBe(true);
    page.asked[2].error('no connection');
    expect([page.rows.answer(), page.rows.loading(), page.failed]).toEqual(['new', false, ['rows']]);

    page.rows.ask();
    page.asked[3].complete();
    expect([page.rows.answer(), page.rows.loading()]).toEqual(['new', false]);
  });

  it('asks again on return what leaving has cut off, and only that', () => {
    page.details.ask('7');
    page.ionViewWillLeave();
    page.asked[1].next('late');
    expect([page.details.answer(), page.details.loading()]).toEqual([undefined, false]);

    page.ionViewWillEnter();
    expect(questions()).toEqual(['rows', '7', 'rows', '7']);
    page.asked[3].next('seven');
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    expect(questions().slice(4)).toEqual(['rows']);
  });

  it('asks only on return what it is told to ask meanwhile, and never what was dropped', () => {
    page.details.ask('7');
    page.ionViewWillLeave();
    page.details.ask('8');
    expect([questions(), page.details.loading()]).toEqual([['rows', '7'], false]);
    page.ionViewWillEnter();
    expect(questions().slice(2)).toEqual(['rows', '8']);

    page.details.stop();
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    expect(questions().slice(4)).toEqual(['rows']);
  });

  it('says that what somebody has pressed for has failed, where the earlier answer still stands', () => {
    const { rows } = page;
    const fail = () => page.asked.at(-1)!.error('no connection');
    rows.ask().tellIfFailed();
    fail();
    rows.ask();
    page.asked.at(-1)!.next('first');
    rows.ask();
    fail();
    rows.ask().tellIfFailed();
    page.ionViewWillLeave();
    page.ionViewWillEnter();
    fail();
    expect(overlay.tellFailure).not.toHaveBeenCalled();

    rows.ask().tellIfFailed();
    fail();
    rows.ask().tellIfFailed();
    page.asked.at(-1)!.complete();
    expect([rows.answer(), overlay.tellFailure.mock.calls.length]).toEqual(['first', 2]);
  });

  it('renews what is on show without hiding it, and holds up no newer question', () => {
    const { details } = page;
    details.refresh();
    details.ask('7');
    page.asked.at(-1)!.next('seven');
    details.refresh();
    expect([questions().slice(1), details.loading()]).toEqual([['7', '7'], false]);
    page.asked.at(-1)!.next('seven again');
    details.ask('8');
    details.refresh();
    expect([questions().slice(3), details.answer()]).toEqual([['8'], 'seven again']);
  });

  it('reads again what every press has changed, and shows what the newest one has brought', () => {
    const { details } = page;
    details.ask('7');
    page.asked[1].next('seven');
    details.renew();
    details.renew();
    details.refresh();
    page.asked[3].next('changed twice');
    page.asked[2].next('changed once');
    expect([questions().slice(1), details.answer()]).toEqual([['7', '7', '7'], 'changed twice']);

    details.ask('8');
    details.renew();
    page.asked[4].error('no connection');
    details.renew();
    expect(questions().slice(4), 'what is on show, and no newer question twice').toEqual(['8', '7']);
  });

  it('asks again when the person comes back: for what has failed, and on another day for all', () => {
    const comeBack = () => window.dispatchEvent(new Event('online'));
    page.details.ask('7');
    page.asked[1].next('seven');
    comeBack();
    expect(questions(), 'one is on its way, the other there').toEqual(['rows', '7']);
    page.asked[0].error('no connection');
    for (const _ of [1, 2]) {
      comeBack();
      comeBack();
      page.asked.at(-1)!.error('no connection');
    }
    expect([questions().slice(2), page.failed], 'nobody hears of it twice').toEqual([['rows', 'rows'], ['rows']]);
    page.rows.stop();
    comeBack();
    expect(questions(), 'what was dropped').toHaveLength(4);

    vi.useFakeTimers({ now: Date.now() + DAY });
    comeBack();
    expect([questions().slice(4), page.details.loading()]).toEqual([['7'], false]);
    page.asked[4].next('seven');
    comeBack();
    page.ionViewWillLeave();
    vi.advanceTimersByTime(DAY);
    comeBack();
    expect(questions()).toHaveLength(5);
  });

  it('asks again for all when it is chosen where it is on show, or touched on another day', async () => {
    const router = TestBed.inject(Router);
    page.rows.stop();
    page.details.ask('7');
    page.asked[1].next('seven');
    await router.navigateByUrl('/');
    expect(questions().slice(2)).toEqual(['7']);
    page.asked[2].next('seven');

    vi.useFakeTimers();
    const touch = () => document.dispatchEvent(new Event('mousemove'));
    for (const passed of [0, DAY, 0]) {
      vi.advanceTimersByTime(passed);
      touch();
    }
    expect(questions().slice(3)).toEqual(['7']);
    page.asked[3].next('seven');
    page.details.answer.set(undefined);
    vi.advanceTimersByTime(DAY);
    touch();
    expect(questions(), 'nothing is on show').toHaveLength(4);
  });

  it('is left and returned to with the page around it, as a part of that', async () => {
    const { componentInstance: part, nativeElement: element } = TestBed.createComponent(TestPart);
    const tab = TestBed.createComponent(TestTab);
    const around = Object.assign(document.createElement('div'), { className: 'ion-page' });
    document.body.appendChild(around).append(element, tab.nativeElement);
    const tell = (event: string, target = around) => target.dispatchEvent(new Event(event));
    tab.detectChanges();
    part.details.ask('7');
    tell('ionViewWillLeave', document.body as HTMLDivElement);
    expect(part.details.loading()).toBe(true);
    tell('ionViewWillLeave');
    expect(part.details.loading()).toBe(false);
    TestBed.inject(TranslateService).use('en');
    expect(tab.componentInstance.language.answer()).toBeNull();
    tell('ionViewWillEnter');
    part.details.ask('8');
    await Promise.resolve();
    expect(tab.componentInstance.language.answer()).toBe('en');
    expect(part.asked.map(({ about }) => about)).toEqual(['7', '8']);
  });

  it('goes on asking where loading has gone wrong', () => {
    page.ionViewWillLeave();
    page['load'] = () => {
      throw new Error('missing');
    };
    expect(() => page.ionViewWillEnter()).toThrow();
    page.details.ask('7');
    expect(questions().at(-1)).toBe('7');
  });

  it('takes a call that cannot be made for a failed one', () => {
    page.details.ask('');
    expect(page.details.loading()).toBe(false);
  });

  it('forgets the question once the page is left', async () => {
    const [sent, failed, late] = ['sent', 'failed', 'late'].map((about) => new Question(about));
    const answers = [page.ask(sent), page.ask(failed)];
    sent.next('done');
    failed.error('no connection');
    expect(await Promise.all(answers)).toEqual(['done', undefined]);

    const heard = vi.fn();
    page.ask(late).then(heard);
    page.ionViewWillLeave();
    late.next('done');
    await Promise.resolve();
    expect(heard).not.toHaveBeenCalled();
  });

  it('hears the language once, however often it is entered', () => {
    page.ionViewWillEnter();
    page.ionViewWillEnter();
    const before = page.asked.length;
    TestBed.inject(TranslateService).use('en');
    expect(page.asked.length).toBe(before + 1);
  });

  it('does one thing at a press, until that has ended or the page is left', async () => {
    const actions: (() => void)[] = [];
    const press = () => page['press'](() => new Promise<void>((resolve) => actions.push(resolve)));
    const first = press();
    press();
    expect(actions.length).toBe(1);
    actions[0]();
    await first;
    press();
    page.ionViewWillLeave();
    press();
    expect(actions.length).toBe(3);
    overlay.showLoader = true;
    page.ionViewWillLeave();
    press();
    expect(actions.length).toBe(3);
  });
});
