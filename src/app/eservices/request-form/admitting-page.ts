import { Directive, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { catchError, defer, from, map, NEVER, Observable, of, switchMap, tap, timeout } from 'rxjs';
import { AccountOrContactInfo, AuthClient, CaseSummary } from '../../api/auth';
import { OptionItem, Page } from '../../api/shared';
import { HistoryService } from '../../common/navigation/history.service';
import { RETURNED } from '../../common/request-status';
import { isMade } from '../../forms/choice-lists.service';
import { chosen, fieldsOf } from '../../forms/definition';
import { FormPage } from './form-page';
import { Mode, notFound, Reason, StoredRequest, unanswered } from './request-declaration';

export const SUBMIT = 'forms.notifications.submit';
/** The requests that begin with a permit. */
const FOLLOW_UPS: readonly Mode[] = ['renew', 'modify', 'cancel'];
/** So many requests are looked through for one. */
const MOST_LISTED = 200;
/** Nobody waits longer to hear how far a request is, which its record mostly tells. */
const PATIENCE = 10_000;

/** What became of the question for a request or permit. */
export type Found<Stored> = { stored: Stored } | { refusal: Reason };

/** What a request page asks before somebody may go on: about him, and about the request or permit that he names. */
@Directive()
export abstract class AdmittingPage<Stored extends StoredRequest = StoredRequest> extends FormPage<Stored> {
  protected readonly history = inject(HistoryService);
  protected readonly accounts = inject(AuthClient);
  protected readonly route = inject(ActivatedRoute);
  /** How far the requests are of which the list decides. */
  private readonly states = new WeakMap<StoredRequest, OptionItem>();

  /** The newest start of the page; what an earlier one still waits for comes too late. */
  protected beginning?: object;

  // --- the steps in which pages may differ

  /** A question about whoever enters; answers the reason why this account may send nothing now. */
  protected admission(_account: AccountOrContactInfo | null): Observable<Reason | undefined> {
    return of(undefined);
  }

  /** A last question about what is to be followed up or corrected; answers the reason against it, if there is one. */
  protected check(_stored: Stored): Observable<Reason | undefined> {
    return of(undefined);
  }

  protected read(number: string, kind: 'request' | 'permit'): Observable<Stored | null> {
    return this.request.client.getRequest(number, kind);
  }

  /** Who has sent a request, where its record says so. */
  protected senderIn({ requesterId, contactId }: Stored): string | undefined {
    return requesterId ?? contactId;
  }

  /** Reads what else the form needs of a request or permit. */
  protected accompany(_stored: Stored): Observable<unknown> {
    return of(undefined);
  }

  /** The list in which such requests stand. */
  protected listed(...asked: [filter: object, page: number, size: number]): Observable<Page<CaseSummary> | null> {
    return this.accounts.getFilterSubmittedServices(...asked);
  }

  // --- who may go on

  /** What speaks against the person now: another window may have sent the same since he came, or his licence has ended. */
  protected objectionNow(): Promise<Reason | undefined> {
    return this.ask(reasonFrom(() => this.admission(this.auth.contact.value)));
  }

  /**
   * Ends when the person may go on; never for whoever is led elsewhere. When the question itself fails, the form stays: the
   * press asks again.
   */
  protected async admit() {
    await this.ask(from(this.auth.settledContact()));
    const reason = await this.objectionNow();
    if (reason && !this.isLocked()) await this.refuse(reason);
  }

  /**
   * Tells the reason. Where it leads to another page nothing goes on here, and nobody finds a form when he steps back.
   */
  protected async refuse({ message, leadsTo }: Reason) {
    const key = message.includes('.') ? message : `${SUBMIT}.${message}`;
    if (!leadsTo) return void (await this.dialogs.error(key));
    this.beginning = undefined;
    this.phase.set('loading');
    await this.ask(from(this.dialogs.error(key)));
    this.history.returnTo(leadsTo);
    await this.ask(NEVER);
  }

  /** Whether nobody is signed in, and the form is about somebody's permit or shows a field that only an account can fill. */
  lacksApplicant(): boolean {
    if (this.auth.isAuth.value || this.phase() !== 'form') return false;
    if (this.mode() !== 'new' && !this.opensStored()) return true;
    const filled = this.accountFields();
    return fieldsOf(this.fields()).some(
      ({ key, hide, props }) =>
        filled.includes(key) && !hide && (props['disabled'] || props['readonly']) && !isMade(this.model()[key]),
    );
  }

  askToSignIn() {
    return this.press(() => this.auth.askToSignIn());
  }

  // --- stored requests and permits

  /** Reads a request or permit. Where something is to be sent about it, looks for a reason against that. */
  protected async find(number: string, kind: 'request' | 'permit'): Promise<Found<Stored>> {
    const stored = await this.ask(defer(() => this.read(number, kind)));
    if (stored === undefined) return { refusal: unanswered };
    if (!stored?.isFound) return { refusal: notFound };
    if (this.opensStored() && !(await this.isOwn(stored))) return { refusal: { ...notFound, leadsTo: '/dashboard' } };
    return this.examine(stored);
  }

  /** Looks for a reason against what is to be sent. */
  protected async examine(stored: Stored): Promise<Found<Stored>> {
    await this.ask(this.accompany(stored));
    const refusal = this.isLocked() ? undefined : await this.ask(this.reasonAgainst(stored));
    return refusal ? { refusal } : { stored };
  }

  /** What speaks against a correction, or against a request that follows up a permit. */
  protected reasonAgainst(stored: Stored): Observable<Reason | undefined> {
    const refusal = this.request.refusals?.find(
      ({ when, modes = FOLLOW_UPS }) => modes.includes(this.mode()) && when(stored),
    );
    return refusal ? of(refusal) : reasonFrom(() => this.check(stored));
  }

  /**
   * Whether the account may read a request, as far as anything tells. What the record does not say the list knows: whose the
   * request is, who of his colleagues has sent it, and how far it is.
   */
  private async isOwn(stored: Stored): Promise<boolean> {
    const account = await this.ask(from(this.auth.settledContact()));
    const sender = (this.sender = this.senderIn(stored));
    const known = [stored.customerId, sender].map(plain);
    const { contact, loggedInUser, organization } = { ...account };
    const isNamed =
      !account || [contact, loggedInUser, organization].some((one) => one?.id && known.includes(plain(one.id)));
    const isKnown = isNamed && (sender || !organization || !this.personFields().length);
    if (isKnown && this.tellsState(stored)) return true;
    const row = await this.ask(isKnown ? this.listedSoon() : this.listedNow());
    this.sender ??= row?.contactId;
    this.keepState(stored, row);
    return isNamed || row !== null;
  }

  /**
   * What the list says of the request: null where it does not stand there, nothing where the list does not tell. It brings
   * all numbers that contain this one.
   */
  private listedNow(): Observable<CaseSummary | null | undefined> {
    const { number } = this;
    return this.listed({ requestNumber: number }, 1, MOST_LISTED).pipe(
      map((found) => {
        const { items, totalCountRecords = 0 } = { ...found };
        const row = items?.find(({ requestNumber }) => plain(requestNumber) === plain(number));
        return row ?? (items && items.length >= totalCountRecords ? null : undefined);
      }),
    );
  }

  private listedSoon() {
    return this.listedNow().pipe(timeout(PATIENCE));
  }

  /** Leads whoever reads a returned request on to its correction, unless something speaks against that. */
  protected async openCorrection(stored: Stored) {
    if (!this.isLocked() || !this.request.titles.correction || !this.isReturned(stored)) return;
    this.phase.set('loading');
    this.mode.set('correction');
    const isRefused = 'refusal' in (await this.examine(stored)) || (await this.objectionNow());
    if (!isRefused) return this.offers.ready;
    this.mode.set('preview');
    await this.ask(this.accompany(stored));
  }

  /** Whether the department waits for a correction, as far as anything tells. */
  protected isReturned(stored: Stored): boolean | undefined {
    const { statusReason, status, statusCode } = stored;
    const listed = this.states.get(stored);
    if (!listed && !this.progressOf(stored)) return undefined;
    return (listed ? [listed] : [statusReason, status, statusCode]).some((state) => chosen(state, RETURNED));
  }

  /** Whether the address is that of a correction. */
  protected asksForCorrection(): boolean {
    return this.route.snapshot.params['type'] === 'update';
  }

  /**
   * Whether a record and the address agree in whether the request is returned. Where they do not, the list decides: some
   * records number their states in ways of their own.
   */
  private tellsState(stored: Stored): boolean {
    return !!this.isReturned(stored) === this.asksForCorrection() || !this.auth.isAuth.value;
  }

  private keepState(stored: Stored, row?: CaseSummary | null) {
    if (row?.statusReason && !this.tellsState(stored)) this.states.set(stored, row.statusReason);
  }

  /** The request as it is now, also where there is none any more: some corrections come as new requests. */
  protected readNow(): Observable<Stored> {
    return defer(() => this.read(this.number, 'request')).pipe(
      switchMap((stored) => {
        if (!stored) throw new Error(`Nothing tells of request ${this.number}.`);
        if (!stored.isFound || this.tellsState(stored)) return of(stored);
        // A correction needs the list, because only the list knows whether the request is still returned. There are two
        // exceptions: the record itself says so, or it has changed since the form was loaded, so nothing is submitted.
        const canGoOnWithoutList =
          this.mode() !== 'correction' || this.isReturned(stored) || this.rewriting.isNewer(stored);
        const row = canGoOnWithoutList ? this.listedSoon().pipe(catchError(() => of(undefined))) : this.listedNow();
        return row.pipe(
          tap((row) => this.keepState(stored, row)),
          map(() => stored),
        );
      }),
    );
  }

  /** Whether a request has changed since it was drawn, or waits for no correction any more. */
  protected isNewer(now: Stored): boolean {
    const isOver = !now.isFound || (this.mode() === 'correction' && this.isReturned(now) === false);
    return isOver || this.rewriting.isNewer(now);
  }
}

/** A question that fails is a reason too. */
const reasonFrom = (question: () => Observable<Reason | undefined>): Observable<Reason | undefined> =>
  defer(question).pipe(catchError(() => of(unanswered)));

/** The back office writes one identifier in small letters here and in capital ones there. */
const plain = (text?: unknown) => String(text ?? '').toLowerCase();
