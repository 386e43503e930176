import { inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import {
  BehaviorSubject,
  catchError,
  defer,
  filter,
  firstValueFrom,
  merge,
  Observable,
  of,
  skip,
  Subject,
  takeUntil,
  tap,
} from 'rxjs';
import { AccountOrContactInfo, AuthClient } from '../../api/auth';
import { CommonService } from '../common.service';
import { DialogService } from '../dialog/dialog.service';
import { BegunForms } from '../navigation/begun-forms';
import { DOORS, HistoryService, RETURN } from '../navigation/history.service';
import { UserRole } from './user-role';

/** Nobody waits longer to hear what he mostly knows. */
const PATIENCE = 10_000;

export interface UserToken {
  accessToken: string;
  tokenType: string;
  expirationDate: Date;
}

/** Who is signed in, as far as the back office tells, and where he goes on. */
export abstract class SignedInPerson {
  protected readonly authClient = inject(AuthClient);
  protected readonly commonService = inject(CommonService);
  protected readonly dialogs = inject(DialogService);
  protected readonly history = inject(HistoryService);
  protected readonly begunForms = inject(BegunForms);
  protected readonly router = inject(Router);
  protected readonly pages = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
  protected readonly pagesElsewhere = this.pages.pipe(filter(({ url }) => !DOORS.test(url)));

  readonly user = new BehaviorSubject<UserToken | null>(null);
  readonly contact = new BehaviorSubject<AccountOrContactInfo | null>(null);
  readonly isAuth = new BehaviorSubject(false);
  readonly loggedInUserName = new BehaviorSubject<string | null>(null);

  /** The account record while it is on its way. */
  private reading?: Promise<AccountOrContactInfo | null>;
  private readonly readsAnew = new Subject<void>();
  /** True from the moment when the back office refuses the token until there is another one or none. */
  protected lapsed = false;
  /** Somebody has signed in before the last one has signed out, and may be somebody else. */
  private hasFormer = false;
  /** Until this ends, the account record may be that of somebody else. */
  private identifying?: Promise<unknown>;

  constructor() {
    // a sign-in is behind whoever is signed in
    this.history.passes = (address) => !!this.token && address.startsWith('/sign-in');
    this.contact.subscribe((account) => this.begunForms.name(personOf(account)));
  }

  /** The token that goes with every call. */
  get token(): UserToken | null {
    return this.lapsed ? null : this.user.value;
  }

  protected begin(token: UserToken) {
    this.hasFormer ||= !!this.user.value;
    this.lapsed = false;
    this.user.next(token);
    this.begunForms.signIn();
    this.isAuth.next(true);
  }

  /** Forgets who was signed in. */
  protected forget() {
    this.begunForms.signOut();
    this.user.next(null);
    this.contact.next(null);
    this.isAuth.next(false);
    this.lapsed = this.hasFormer = false;
    this.identifying = undefined;
  }

  /** Gives up everything that the person has opened in this window. What he has begun waits there for him. */
  protected closePages() {
    this.commonService.endSession();
    this.history.restart();
    return this.dialogs.closeAll();
  }

  getContactInfo(): Observable<AccountOrContactInfo | null> {
    return this.contact;
  }

  /** Reads the account anew; a visitor has none. */
  setUserContact() {
    if (this.token) this.setUserContactAndNavigate();
  }

  async setUserContactAndNavigate(returnUrl?: string, mode?: 'login') {
    if (mode !== 'login') return void (await this.readContact());
    const former = personOf(this.contact.value);
    if (!(await this.identify())) return;
    // where the last one was asked to sign in is his page
    const isAnother = former && former !== personOf(this.contact.value);
    if (isAnother) this.commonService.removeLocalStorageKey('uaepassSource');
    await this.openAfterSignIn(isAnother ? '' : returnUrl);
  }

  /** Whose sign-in is this? Until that is known nobody goes on; what somebody else has left ends. */
  protected identify() {
    return (this.identifying = this.compare());
  }

  private async compare(): Promise<'the same' | 'another' | undefined> {
    const token = this.user.value;
    const former = this.hasFormer ? this.contact.value : null;
    const read = () => this.commonService.send(defer(() => this.readContact()));
    let account = await read();
    // lost answers make nobody else of him; only the first one is no matter
    for (let tells = false; !account && former && this.token === token; tells = true) {
      const goesOn = !tells || (await this.dialogs.explain('generic-error.text', { confirm: true }));
      if (goesOn) account = await read();
      else if (this.token === token) this.logout({ isPressed: false });
    }
    if (!token || this.token !== token) return undefined;
    const isAnother = this.hasFormer && !(personOf(former) && personOf(former) === personOf(account));
    this.hasFormer = false;
    if (!isAnother) return 'the same';
    this.contact.next(account ?? null);
    await this.closePages();
    return 'another';
  }

  abstract logout(how: { isPressed: boolean }): void;

  private readContact(): Promise<AccountOrContactInfo | null> {
    this.readsAnew.next();
    const answer = this.authClient.getAccountOrContactInfo().pipe(
      takeUntil(merge(this.readsAnew, this.user.pipe(skip(1)))),
      catchError(() => of(null)),
      tap((account) => account && this.contact.next(account)),
    );
    const reading: Promise<AccountOrContactInfo | null> = firstValueFrom(answer, { defaultValue: null }).then(
      (account) => {
        // whoever has waited for an older answer waits for the newest
        if (this.reading !== reading) return this.reading ?? this.contact.value;
        this.reading = undefined;
        return account;
      },
    );
    return (this.reading = reading);
  }

  /**
   * Leads to where the person wanted to go, else to what waits for him; an address that the app does not know gives way to the
   * dashboard. That leads on to what he wanted before the national identity has taken over.
   */
  private async openAfterSignIn(returnUrl?: string) {
    const wanted = returnUrl ?? this.commonService.getLocalStorage('uaepassSource');
    const form = await this.begunForms.goOn(wanted);
    const address = form ?? (wanted ? returnUrl : this.begunForms.newest);
    // whoever has just registered looks around until he is signed in
    if (!address && !DOORS.test(this.router.url)) return void this.commonService.openNextPage('/dashboard');
    // where he goes on in his form, the dashboard leads nowhere else; another window may still want to know
    if (form) this.commonService.removeLocalStorageKey('uaepassSource');
    if (address) {
      // what somebody else has left there stays one step back
      const opens = this.begunForms.isTaken(address)
        ? this.history.replace(address, RETURN)
        : this.history.returnTo(address);
      const known = await opens.catch(() => false);
      if (known !== false && (this.router.url !== '/home' || address === '/home')) return;
    }
    this.history.returnTo('/dashboard');
  }

  /** Leads to the sign-in, and from there back to the page on show. */
  protected async leadToSignIn() {
    const url = String(this.router.getCurrentNavigation()?.initialUrl ?? this.router.url);
    if (!DOORS.test(url)) await this.commonService.openNextPage('/sign-in', { Source: url });
  }

  /** The account record. The first one is waited for while it is on its way, and asked for again when it could not be read. */
  async settledContact(): Promise<AccountOrContactInfo | null> {
    await this.identifying;
    if (!this.contact.value) await this.reading;
    if (this.user.value && !this.contact.value) await (this.reading ?? this.readContact());
    return this.contact.value;
  }

  /**
   * The account record as it is now. Where that does not come, or not soon, the last one serves; there is none for whoever has
   * to sign in again.
   */
  async newestContact(): Promise<AccountOrContactInfo | null> {
    await this.identifying;
    const { token } = this;
    const reading = token && this.readContact();
    const isKnown = !!this.contact.value;
    await (isKnown ? Promise.race([reading, new Promise((end) => setTimeout(end, PATIENCE))]) : reading);
    return token && token === this.token ? this.contact.value : null;
  }

  isAuthanticatedObservable(): Observable<boolean> {
    return this.isAuth.asObservable();
  }

  setLoggedInUser(name: string) {
    this.loggedInUserName.next(name);
  }

  /** Whether the account's role is among the given ones; an account without a role fits everywhere. */
  isRoleMatch(roles: readonly UserRole[] | undefined, account: AccountOrContactInfo | null): boolean {
    const role = String(account?.role?.value ?? '');
    return !role || !!roles?.some((code) => String(code) === role);
  }
}

/** What tells a person from others; nothing for an account that does not name one. */
const personOf = (account?: AccountOrContactInfo | null) =>
  (account?.emailAddress && `${account.emailAddress} ${account.loggedInUser?.emailAddress}`) || undefined;
