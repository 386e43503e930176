import { afterNextRender, computed, Directive, ElementRef, inject, Injector, signal } from '@angular/core';
import { defer, from, Observable, of, skip, switchMap } from 'rxjs';
import { CreateResult, isAccepted, UpdateResult } from '../../api/shared';
import { AppConstants, ServiceKey } from '../../common/app-constants';
import { plainNumber } from '../../common/entries';
import { HappinessMeterService } from '../../common/happiness-meter/happiness-meter.service';
import { askBeforeLeaving, BegunForms } from '../../common/navigation/begun-forms';
import { PageAnnouncer } from '../../common/navigation/page-announcer';
import type { Fact } from '../../common/page/facts.component';
import { keepFiles, Model } from '../../forms/definition';
import { endBox } from '../../forms/end-box';
import { AdmittingPage, Found, SUBMIT } from './admitting-page';
import { withoutGaps } from './request-data';
import { cancelling, Mode, notFound, Reason, SendingClient, StoredRequest, unanswered } from './request-declaration';
import type { RowList } from './row-list';
import { SentRequests } from './sent-requests';

/** Why nothing is sent over a newer request. */
const changed: Reason = { message: 'changedElsewhere' };
/** Only what the department writes about it is newer. */
const commented: Reason = { message: 'commentChanged' };

type Answer = CreateResult | UpdateResult | null;

/**
 * The life of a request page: it opens, reads what its address names, draws its form, sends it and starts again.
 *
 * A page declares what it is in `request`, and overrides the steps in which it goes its own way. An answer of the
 * back office reaches the page only while it is shown.
 */
@Directive()
export abstract class RequestPage<Stored extends StoredRequest = StoredRequest> extends AdmittingPage<Stored> {
  private readonly survey = inject(HappinessMeterService);
  private readonly sent = inject(SentRequests);
  private readonly begunForms = inject(BegunForms);

  protected readonly successTitle: string = 'successMessageTitle';
  readonly searchButton: string = 'forms.buttons.search.label';
  /** What the page is for when its address names no other mode. */
  protected readonly firstMode: Mode = 'new';
  readonly title = computed(() => {
    const mode = this.mode();
    return this.request.titles[mode === 'completion' ? 'preview' : mode] ?? '';
  });
  /** What a submitted request asked for, in the codes of `actionNeeded`. A permit that is followed up says nothing. */
  protected readonly action = computed(
    () => (this.opensStored() && String(this.stored()?.actionNeeded?.value ?? '')) || undefined,
  );

  protected readonly heading = inject(PageAnnouncer);
  private readonly injector = inject(Injector);
  private readonly element?: Element = inject(ElementRef, { optional: true })?.nativeElement;
  /** The permit that is being looked for. The search goes on when the person has been elsewhere meanwhile. */
  private sought?: string;
  /** By which number the permit was found that is followed up. */
  private permit = '';
  /** What is on show has been accepted. */
  private isDone = false;
  /** The person knows that the request has changed since. */
  private hasHeard = false;
  /** What was sent may have arrived all the same. */
  private isUnanswered = false;
  /** What somebody has entered into a request that has changed meanwhile: he can read and copy it until he leaves. */
  readonly unsent = signal<Fact[]>([]);
  private readonly isBegun = askBeforeLeaving(() =>
    this.phase() === 'form' && !this.isDone ? this.form() : undefined,
  );

  // --- the steps in which pages may differ

  /** Whether nothing shows before the choice lists are there. The box for a permit's number needs none, and who reads can begin. */
  protected waitsForLists(): boolean {
    return this.mode() === 'new' || this.mode() === 'correction';
  }

  /** The text in the bar above the form. */
  header(): string {
    return 'forms.headers.applyRequest';
  }

  /** The page's row in the table of services; without one, the survey asks about the app as a whole. */
  protected surveyed(): ServiceKey | undefined {
    const { service, followUps } = this.request;
    return followUps?.[this.mode()] ?? service;
  }

  /** Asks the person once more before a complete form is sent. */
  protected async confirm(): Promise<boolean> {
    return true;
  }

  /** Whether a line above the buttons says that fields are missing, beside the fields' own messages. */
  protected tellsMissing(): boolean {
    return true;
  }

  /** What is told before anything that the fields lack: the key of its message. */
  protected firstObjection(): string | undefined {
    return undefined;
  }

  /** What keeps a complete form from being sent: the key of its message. */
  protected objection(): string | undefined {
    return this.rowLists.reduce<string | undefined>((reason, list) => reason ?? list.objection(), undefined);
  }

  /** Why the back office has not taken a request over, going by its answer. */
  protected refusal(answer?: CreateResult | UpdateResult | null): string | undefined {
    if (isAccepted(answer)) return undefined;
    return this.request.books && answer?.requestNumber === '-1'
      ? 'errorMessageDetailsBookingError'
      : 'errorMessageDetails';
  }

  /** Whether something is sent that the back office has had before. The person then goes on at the dashboard. */
  protected resends(): boolean {
    return this.opensStored();
  }

  /** What is asked after the survey, where it is not the usual question. */
  protected followingQuestion(): string | undefined {
    return undefined;
  }

  /** Goes on with a request or permit against which nothing speaks. */
  protected open(stored: Stored) {
    this.stored.set(stored);
    if (this.mode() === 'correction' && this.isReturned(stored) === false) this.mode.set('preview');
    if (this.mode() === 'preview' && this.request.awaits?.(stored)) this.mode.set('completion');
    this.draw(stored);
  }

  protected send(
    body: Model,
    client: SendingClient = this.request.client,
  ): Observable<CreateResult | UpdateResult | null> {
    return this.opensStored() && client.reviewRequest
      ? client.reviewRequest(this.number, body)
      : client.createOrModifyOrRenewRequest(body);
  }

  canSend(): boolean {
    return this.mode() === 'new' || (this.mode() !== 'preview' && !!this.stored());
  }

  /** Whether there is something to press: a search, or the form that is sent. */
  canSubmit(): boolean {
    return this.phase() === 'search' ? !this.isLocked() : this.canSend();
  }

  /** What the department writes about the request. */
  comment(): string | undefined {
    const stored = this.submission();
    const isReturned = this.asksForCorrection() || (stored && this.isReturned(stored));
    return isReturned || !this.request.hidesComment ? this.model()['reviewComment']?.trim() : undefined;
  }

  /** Whether a way back stands below the form. */
  canLeave(): boolean {
    return this.phase() === 'search' || this.canSend() || this.mode() === 'correction';
  }

  // --- entering and leaving

  protected load(): Promise<void> {
    this.whileShown(this.auth.contact.pipe(skip(1))).subscribe(() => this.prefillForm());
    this.rereadAccount();
    if (this.isDone && this.resends()) return this.history.returnTo('/dashboard').then(() => undefined);
    const isKept = this.keepsEntries();
    if (!isKept) {
      this.unsent.set([]);
      this.readAddress();
    }
    // whoever comes back may have signed in, or sent another request, meanwhile
    const admitted = this.admit();
    const lists = this.refreshLists();
    if (!isKept) return this.start(Promise.all([this.waitsForLists() && lists, admitted]));
    this.prefillForm();
    this.follow();
    this.askWhose();
    return lists;
  }

  /** What somebody has begun may be met by the next one. */
  private async askWhose() {
    if (this.element && !(await this.begunForms.isWanted(this.element))) this.beginAnew();
  }

  /** Whoever goes on with another form finds its top. */
  private beginAnew() {
    // somebody may have signed in elsewhere since a visitor has begun
    this.auth.follow();
    this.rereadAccount();
    this.toTop();
    this.start();
  }

  /** Whether the page holds something that the person may want to go on with. */
  keepsEntries(): boolean {
    if (this.isDone) return false;
    return this.opensStored() ? this.isBegun() : this.phase() === 'form' || this.phase() === 'search';
  }

  /** Looks whether the request on show has changed. It gives way to the newer one, unless somebody has begun: he hears of it. */
  private async follow() {
    const { beginning } = this;
    if (!this.opensStored() || this.phase() !== 'form') return;
    const now = await this.ask(this.readNow());
    const isOver = this.isDone || this.beginning !== beginning || this.commonService.isSending;
    if (!now?.isFound || isOver) return;
    if (this.stored() && !this.isNewer(now)) return this.showComment(now, this.keepsEntries());
    if (!this.keepsEntries()) return this.start(undefined, now);
    if (this.wasTaken(now)) return this.giveWay(now);
    if (this.hasHeard || !this.stored()) return;
    this.hasHeard = true;
    this.refuse(changed);
  }

  /** What the department writes is read in the language of the app. Who has begun to answer hears that it has written anew. */
  private async showComment(now: Stored, isBegun = true) {
    const isNew = this.rewriting.hasNewComment(now);
    const { reviewComment } = now as Model;
    if (isNew) Object.assign(this.stored()!, { reviewComment });
    this.fill({ reviewComment });
    if (isNew && isBegun) await this.refuse(commented);
  }

  /** Whether a newer request is what was sent from here: it waits for nothing any more, and says all that was entered. */
  private wasTaken(newer: Stored): boolean {
    const waits = this.mode() === 'correction' ? this.isReturned(newer) : this.request.awaits?.(newer);
    return this.isUnanswered && !waits && !this.rewriting.entered(newer).length;
  }

  /** Shows the newer request, and above it what the person has entered into the former one. */
  private async giveWay(newer: Stored) {
    if (!newer.isFound) return this.refuse(changed);
    if (this.wasTaken(newer)) return this.finish(new UpdateResult({ requestNumber: this.number }));
    this.unsent.update((former) => [...this.rewriting.entered(), ...former]);
    await this.start(undefined, newer);
    this.toTop();
    await this.refuse(changed);
  }

  /** A form that could not open opens anew. Whoever comes back to a request wants to know what became of it. */
  protected override refresh() {
    super.refresh(false);
    if (this.phase() !== 'failed') {
      this.auth.setUserContact();
      return void this.follow();
    }
    this.ionViewWillLeave();
    this.ionViewWillEnter();
  }

  private readAddress() {
    const { type, idRequestNumberForm } = this.route.snapshot.params;
    this.mode.set(this.modeOf(type, idRequestNumberForm));
    this.number = this.opensStored() ? idRequestNumberForm : '';
  }

  /** Gives the form up. */
  goBack() {
    this.commonService.goBackPage();
  }

  protected modeOf(type?: string, number?: string): Mode {
    const { titles, slugs } = this.request;
    if (number && type === 'update' && titles.correction) return 'correction';
    if (number && titles.preview) return 'preview';
    if (type && type === slugs?.modify) return 'modify';
    if (type && type === slugs?.renew) return 'renew';
    return this.firstMode;
  }

  /** The page's first state: an empty form, the question for a permit, or the request that its address names. */
  private async start(ready?: Promise<unknown>, newer?: Stored) {
    const own = (this.beginning = {});
    // what can only be read stays on show while it is read again, and when that fails
    const former = this.isDone || !this.isLocked() ? undefined : this.stored();
    this.isDone = this.hasHeard = this.isUnanswered = false;
    this.stored.set(former);
    if (!former) this.phase.set('loading');
    // what a newer request waits for is still to be seen
    if (this.mode() === 'completion' || (newer && this.isReturned(newer) !== undefined)) this.mode.set('preview');
    const found = newer ? this.examine(newer) : this.number ? this.find(this.number, 'request') : undefined;
    await ready;
    const account = await this.ask(from(this.auth.settledContact()));
    const read = await found;
    if (read && 'stored' in read) await this.openCorrection(read.stored);
    if (this.beginning !== own) return;
    if (this.auth.isAuth.value && !account) return this.phase.set('failed');
    if (former && read && 'refusal' in read && read.refusal === unanswered) return this.refuse(unanswered);
    this.stored.set(undefined);
    if (read) await this.showFound(read, (refusal) => this.drawUnread(refusal));
    else if (this.mode() === 'new' || this.opensStored()) this.draw();
    else {
      this.drawSearch(this.sought);
      if (this.sought) await this.submit();
    }
  }

  /** New words for what is on the page. What was typed, picked or attached stays. */
  protected override async changeLanguage() {
    if (this.isDone) return;
    if (this.opensStored() && !this.canSend()) return this.start(this.readLists());
    await this.refreshLists();
  }

  /** What could not be read is asked for again once the person comes back. What is refused leads him to his requests. */
  protected drawUnread(refusal: Reason): Reason | void {
    if (refusal !== unanswered) return { ...refusal, leadsTo: '/dashboard' };
    this.phase.set('failed');
  }

  /** The form opens with what is known of the account. What has changed since arrives later. */
  private rereadAccount() {
    if (this.auth.contact.value) this.auth.setUserContact();
  }

  // --- stored requests and permits

  private async showFound(found: Found<Stored>, otherwise: (refusal: Reason) => Reason | void) {
    if ('stored' in found) return this.open(found.stored);
    const { refusal } = found;
    await this.refuse((!refusal.leadsTo && otherwise(refusal)) || refusal);
  }

  private async search() {
    const number = plainNumber(this.model()['permitNumber'] ?? '');
    if (!number) return;
    this.phase.set('loading');
    this.fill({ permitNumber: number });
    this.sought = number;
    if (this.opensStored()) this.number = number;
    const found = await this.find(number, this.opensStored() ? 'request' : 'permit');
    await this.offers.ready;
    this.sought = undefined;
    this.permit = number;
    await this.showFound(found, () => this.drawSearch(number));
    this.leadOn();
  }

  /** Leads the person on, to the form of a permit that was found or back to the box for its number. */
  protected leadOn() {
    this.guide.toOpenField(this.fields());
  }

  // --- sending

  submit() {
    return this.press(async () => {
      if (this.phase() === 'search') return this.search();
      if (this.canSend()) await this.sendForm();
    });
  }

  /** Enter searches for a permit, and adds the row in whose box it is pressed. Only the button sends a request. */
  enter(event: Event) {
    if (this.phase() === 'search' || !endBox(event)) return;
    const { id } = event.target as HTMLElement;
    const isTypedIn = ({ declaration }: RowList) =>
      Object.keys(declaration.cells).some((key) => this.formService.getField(key, this.fields())?.id === id);
    this.rowLists.find(isTypedIn)?.add();
  }

  /** What has to be known before the form goes out is a part of sending: no key leads away meanwhile. */
  private askFirst<T>(question: () => Promise<T>): Promise<T | undefined> {
    return this.ask(defer(() => this.commonService.send(this.whileShown(defer(question)))));
  }

  /** Reads what the account tells by now, and lets the form draw it: nobody sends without that. */
  private async knowsApplicant(): Promise<boolean> {
    if (!this.auth.isAuth.value) return true;
    const read = async () => {
      const account = await this.auth.newestContact();
      await new Promise<void>((drawn) => afterNextRender(drawn, { injector: this.injector }));
      return account;
    };
    const account = await this.askFirst(read);
    if (!account) this.dialogs.error();
    return !!account;
  }

  protected async sendForm() {
    if (!(await this.knowsApplicant())) return;
    if (this.told.areOld()) this.fill(this.told.updateDay(this.tell(), this.model()));
    this.checkDays();
    const first = this.firstObjection();
    // the form itself has looked for faults at the press, which may have waited for an answer since
    const isFaulty = !first && (!this.rowLists.every((list) => list.isWhole()) || this.hasFaults());
    this.submitted.set(!!first || this.tellsMissing());
    if (isFaulty) return this.guide.toFault(this.fields());
    if (!(await this.complete())) return;
    const objection = first ?? this.objection() ?? this.checkFiles();
    if (objection) return void this.commonService.showMessageBar(this.translate.instant(objection));

    const asked = await this.askFirst(async () => ({ reason: await this.objectionNow() }));
    const { reason } = asked ?? { reason: unanswered };
    // where it would lead, what has been filled in would be lost
    if (reason) return this.refuse({ message: reason.message });
    if (!(await this.confirm())) return;

    for (const list of this.rowLists) list.settle();
    const model = this.model();
    const body = this.bodyOf(this.mode() === 'correction' ? withoutGaps(this.fields(), model, this.drawn) : model);
    let isSent = false;
    const sending = defer(() => {
      isSent = true;
      return this.send(body);
    });
    const answer = await this.commonService.send(defer(() => this.unlessOutdated(sending)));
    if (typeof answer === 'function') return answer();
    if (isSent && !answer) {
      this.isUnanswered = true;
      keepFiles(this.fields(), this.model());
    }
    const refusal = this.refusal(answer);
    if (refusal) this.dialogs.error(`${SUBMIT}.${refusal}`);
    else await this.finish(answer!);
  }

  /** Sends if what is written over, or followed up, is still as it was. Otherwise answers how the page goes on instead. */
  private unlessOutdated(sending: Observable<Answer>): Observable<Answer | (() => Promise<void>)> {
    if (this.opensStored())
      return this.readNow().pipe(
        switchMap((now) => {
          if (this.isNewer(now)) return of(() => this.giveWay(now));
          if (this.rewriting.hasNewComment(now)) return of(() => this.showComment(now));
          return this.rewriting.clear(now).pipe(switchMap(() => sending));
        }),
      );
    if (!this.stored()) return sending;
    return this.read(this.permit, 'permit').pipe(
      switchMap((permit) => (permit?.isFound ? this.reasonAgainst(permit) : of(notFound))),
      switchMap((reason) => (reason ? of(() => this.giveUp(reason)) : sending)),
    );
  }

  /** The permit cannot be followed up any more, perhaps because an earlier press has arrived after all. */
  private giveUp(reason: Reason) {
    const isOwn = this.isUnanswered && reason === cancelling;
    // where it would lead, what has been filled in would be lost
    return isOwn ? this.finish(new UpdateResult()) : this.refuse({ message: reason.message });
  }

  /** An accepted request: its number, the survey, and the next one. */
  protected async finish({ requestNumber, workingDays }: CreateResult | UpdateResult) {
    this.isDone = true;
    this.unsent.set([]);
    this.sent.count++;
    const closed = this.resends() ? undefined : this.objectionNow();
    const details = Number(workingDays) ? 'successMessageDetails' : 'successMessageWithoutDays';
    await this.dialogs.message(
      `${SUBMIT}.${this.successTitle}`,
      `${SUBMIT}.${details}`,
      { code: requestNumber },
      { workDays: workingDays },
    );
    this.phase.set('loading');
    // where nothing else can be sent now, no next form is offered
    const isLast = !!(await closed)?.leadsTo;
    this.openHappinessMeter(isLast);
    if (isLast || this.resends()) return;
    this.beginAnew();
  }

  /** Also inside another page. */
  private toTop() {
    (this.element?.querySelector('ion-content') ?? this.element?.closest('ion-content'))?.scrollToTop();
    this.heading.speak();
  }

  /** Asks the person what he thinks of the service. */
  protected openHappinessMeter(isLast = false) {
    const surveyed = this.surveyed();
    const service = surveyed && AppConstants.SERVICES[surveyed];
    const isGlobal = !service || !this.auth.isAuth.value;
    const question = this.followingQuestion();
    const description = question && this.translate.instant(`${SUBMIT}.${question}`);
    const target = { name: service?.Name, code: service?.Code, isGlobal, description, isLast };
    this.survey.openHappinessMeter(target, this.resends());
  }
}
