import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslateService } from '@ngx-translate/core';
import {
  BehaviorSubject,
  defer,
  finalize,
  first,
  firstValueFrom,
  interval,
  Observable,
  of,
  Subject,
  takeUntil,
} from 'rxjs';
import { BrowserService } from '../device/browser.service';
import { ClipboardService } from '../device/clipboard.service';
import { FileDownloadService } from '../device/file-download.service';
import { toFileName } from '../device/file-names';
import { KeyboardService } from '../device/keyboard.service';
import { PlatformService } from '../device/platform.service';
import { PrintService } from '../device/print.service';
import { ShareService } from '../device/share.service';
import { toWebUrl } from './web-urls';
import { DialogService } from './dialog/dialog.service';
import { HistoryService } from './navigation/history.service';
import { storage } from './storage';
import { getTomorrow } from './tomorrow';

const SEVEN_DAYS = 604_800_000;
const DAY = 86_400_000;
const SECOND = 1000;
/** How many seconds a sign-out that nobody has pressed waits for an answer. */
const SENDING_TIMEOUT = 300;
/** After so long a browser has brought a new window forward. */
const TAB_OPENING_TIME = 300;
/** Above dialogs and menus. */
const BACK_BUTTON_PRIORITY = 10_000;

const SERVICE_COLORS: Record<string, string> = {
  '1': 'bg-new',
  '2': 'bg-completed',
  '266990000': 'bg-update',
  '266990003': 'bg-rejected',
  '266990004': 'bg-inprogress',
  '266990010': 'bg-pendingReports',
};

interface ToastOptions {
  duration?: number;
  cssClass?: string;
}

/** The small things that pages of every kind need. */
@Injectable({ providedIn: 'root' })
export class CommonService {
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  private readonly history = inject(HistoryService);
  private readonly navController = inject(NavController);
  private readonly dialogs = inject(DialogService);
  private readonly menus = inject(MenuController);
  private readonly modals = inject(ModalController);
  private readonly toasts = inject(ToastController);
  private readonly translate = inject(TranslateService);
  private readonly platform = inject(PlatformService);
  private readonly browser = inject(BrowserService);
  private readonly files = inject(FileDownloadService);
  private readonly sharing = inject(ShareService);
  private readonly clipboard = inject(ClipboardService);
  private readonly keyboard = inject(KeyboardService);
  private readonly printer = inject(PrintService);

  /** Whether the overlay covers the screen. */
  readonly loadingChange = new BehaviorSubject(false);
  readonly landscapListner = new BehaviorSubject(false);
  readonly showRamdanApp = new BehaviorSubject(false);
  readonly successUaepassUrl = new BehaviorSubject<string | null>(null);

  /** The message that something has failed, while it is on show. */
  private errorToast?: Promise<void>;
  /** Ends when the side menu is open. */
  private menuOpening: Promise<unknown> = Promise.resolve();
  /** The newest short message over a form. */
  private messageBar?: Promise<HTMLIonToastElement>;
  /** How many wait under the overlay. */
  private overlayCount = 0;
  private sendingCount = 0;
  private readonly sendingCancelled = new Subject<void>();
  private readonly sessionEnd = new Subject<void>();
  /** How many have ended. */
  private endedSessions = 0;
  private isRatingOpen = false;
  /** The address of the outside page that is about to open. */
  private openingUrl?: string;
  /** The addresses of the files that are on their way. */
  private readonly activeDownloads = new Set<string>();

  // --- the loading overlay

  /** Whether somebody waits under the overlay; nothing on the page below can be used meanwhile. */
  get showLoader(): boolean {
    return this.overlayCount > 0;
  }

  /**
   * Covers the screen, until everybody who has asked for that has called `hideLoadingScreen`. A page asks with `covered`,
   * which cannot forget that.
   */
  showLoadingScreen() {
    this.overlayCount++;
    this.loadingChange.next(this.showLoader);
  }

  hideLoadingScreen() {
    this.overlayCount--;
    this.loadingChange.next(this.showLoader);
  }

  /** The same question, asked under the overlay. With the end of the session nobody waits for its answer. */
  withLoadingOverlay<T>(request: Observable<T>): Observable<T> {
    return defer(() => {
      this.showLoadingScreen();
      return request.pipe(
        takeUntil(this.sessionEnd),
        finalize(() => this.hideLoadingScreen()),
      );
    });
  }

  /**
   * Sends something. Until its answer is there, the overlay covers the screen and nothing leads back; a failed call
   * answers `undefined`. After the end of the session there is no one to go on: the promise stays open.
   */
  async send<T>(request: Observable<T>): Promise<T | undefined> {
    const backButtonBlock = this.platform.onBackButton(BACK_BUTTON_PRIORITY, () => undefined);
    const { endedSessions } = this;
    this.sendingCount++;
    const responses = this.withLoadingOverlay(request).pipe(takeUntil(this.sendingCancelled));
    const response = await firstValueFrom(responses, { defaultValue: undefined }).catch(() => undefined);
    this.sendingCount--;
    backButtonBlock.unsubscribe();
    return endedSessions === this.endedSessions ? response : new Promise(() => undefined);
  }

  get isSending(): boolean {
    return this.sendingCount > 0;
  }

  /** Once nothing is being sent any more, and the answer is being told; after five minutes in any case. */
  get whenSendingEnds(): Observable<unknown> {
    if (!this.isSending) return of(undefined);
    return interval(SECOND).pipe(first((seconds) => !this.isSending || seconds >= SENDING_TIMEOUT));
  }

  /** Gives up what is being sent, as if it had failed. */
  cancelSending() {
    this.sendingCancelled.next();
  }

  onSessionEnd() {
    this.endedSessions++;
    this.sessionEnd.next();
    // the kit closes no menu that is still opening
    this.menuOpening.then(() => this.menus.close());
  }

  // --- storage

  getLocalStorage(key: string): string | null {
    return storage.get(key);
  }

  setLocalStorage(key: string, value: unknown) {
    storage.set(key, value);
  }

  removeLocalStorageKey(key: string) {
    storage.remove(key);
  }

  // --- navigation, menus, keyboard

  openNextPage(target: string | unknown[], queryParams?: Record<string, unknown>) {
    return this.navController.navigateForward(target as string, { queryParams });
  }

  /** Like a step back, also for whoever has begun a form. */
  goBackPage() {
    if (!this.platform.runBackButtonHandlers()) this.history.leavePage();
  }

  async openMenu(lang: string | null) {
    const [menu, other] = lang === 'ar' ? ['arabic', 'eng'] : ['eng', 'arabic'];
    // the menus are drawn after the first page, on which somebody may have been quick
    await new Promise<void>((drawn) => afterNextRender(drawn, { injector: this.injector }));
    await this.menus.enable(false, other);
    await this.menus.enable(true, menu);
    await (this.menuOpening = this.menus.open(menu));
  }

  closeKeyboad(event: KeyboardEvent) {
    if (event.key === 'Enter') this.keyboard.hide();
  }

  // --- the device

  isAndroidPlatform(): boolean {
    return this.platform.isAndroid();
  }

  isIOSPlatform(): boolean {
    return this.platform.isIOS();
  }

  isPhone(): boolean {
    return this.isAndroidPlatform() || this.isIOSPlatform();
  }

  // --- toasts and outside pages

  /** Shows a toast; the promise ends when the toast has closed. */
  async showToast(message: string, options?: ToastOptions): Promise<void> {
    const toast = await this.openToast(message, options);
    await toast.onDidDismiss();
  }

  private async openToast(message: string, { duration, cssClass }: ToastOptions = {}) {
    const toast = await this.toasts.create({ message, duration, cssClass, color: 'dark', position: 'bottom' });
    await toast.present();
    return toast;
  }

  /** A short message over a form, in the place of the one before. */
  async showMessageBar(message: string): Promise<void> {
    const previousBar = this.messageBar;
    this.messageBar = this.openToast(message, { duration: 2500, cssClass: 'bar-msg' });
    (await previousBar)?.dismiss();
  }

  openInAppBrowser(url?: string | null) {
    return this.openExternalPage(url, (completeUrl) => this.browser.open(completeUrl));
  }

  openInAppBrowserInSystem(url?: string | null) {
    return this.openExternalPage(url, (completeUrl) => this.browser.openInSystem(completeUrl));
  }

  /** Announces an outside page before it covers the app; meanwhile a second tap leads nowhere. */
  private async openExternalPage(url: string | null | undefined, openUrl: (completeUrl: string) => unknown) {
    if (!url || (this.browser.needsUserActivation ? this.openingUrl === url : this.openingUrl)) return;
    this.openingUrl = url;
    try {
      const { browser, document } = this;
      const completeUrl = toCompleteUrl(url);
      if (browser.needsUserActivation) {
        // a browser has one kind of window for both
        const isOpening = browser.openInSystem(completeUrl);
        await new Promise((opened) => setTimeout(opened, TAB_OPENING_TIME));
        if (!(await isOpening) || document.hidden) return;
      }
      await this.platform.ready();
      const toastClosed = this.showToast(this.translate.instant('ramdan.labels.redirectionToast'), { duration: 1500 });
      if (browser.needsUserActivation) return;
      await toastClosed;
      openUrl(completeUrl);
    } catch {
      this.showGenericError();
    } finally {
      this.openingUrl = undefined;
    }
  }

  /** Says that something has failed, unless the reason is being told; once for all that fails meanwhile. */
  showGenericError() {
    if (this.dialogs.isShowingErrorCause) return;
    const message = this.translate.instant('generic-error.text');
    this.errorToast ??= this.showToast(message, { duration: 3000 }).finally(() => (this.errorToast = undefined));
  }

  // --- files, sharing, clipboard, printing

  /** Downloads a document into the device's downloads, under the last segment of its name; a second tap does nothing. */
  async downloadFile(file: { name?: string; fileName?: string }, url?: string) {
    if (!url) return this.showMessageBar(this.translate.instant('not-found.noItemsFound'));
    if (this.activeDownloads.has(url)) return;
    this.activeDownloads.add(url);
    await this.download(file, url).finally(() => this.activeDownloads.delete(url));
  }

  private async download(file: { name?: string; fileName?: string }, url: string) {
    if (!this.files.canSave) return this.browser.openInSystem(url);
    if (!(await this.externalStoragePermission()))
      return this.showMessageBar(this.translate.instant('forms.notifications.submit.enableStorage'));
    const message = await this.openToast(this.translate.instant('forms.labels.fileIsDownloading'));
    const isDownloaded = await this.files.download(url, toFileName(file.name || file.fileName || '')).then(
      () => true,
      () => false,
    );
    await message.dismiss();
    if (!isDownloaded) return this.showGenericError();
    const key = `forms.labels.fileDownloadedSuccessfully${this.files.savesToAppFolder ? 'IOS' : ''}`;
    this.showToast(this.translate.instant(key), { duration: this.files.savesToAppFolder ? 2500 : 3000 });
  }

  externalStoragePermission() {
    return this.files.requestPermission();
  }

  /** Shares a link, or copies it where there is no share sheet. */
  async socialShare(title: string, url: string) {
    await this.platform.ready();
    if (!(await this.sharing.share(title, url))) await this.copyToClipBoard(url);
  }

  async copyToClipBoard(text: string) {
    const isCopied = await this.clipboard.copy(text).then(
      () => true,
      () => false,
    );
    if (!isCopied) return this.showGenericError();
    this.showToast(this.translate.instant('forms.labels.dataCopied'), { duration: 1000 });
  }

  /** Prints what the page on show holds in its element "printSection". */
  printData() {
    const markup = this.document.querySelector('#printSection:not([inert] *)')?.innerHTML.replace(/[\r\n]/g, '');
    if (markup) this.printer.print(markup);
  }

  // --- calculations and checks

  calculateAge(date: Date | string): number {
    return Math.floor(Math.abs(Date.now() - new Date(date).getTime()) / DAY / 365.25);
  }

  /** The great-circle distance of two places in kilometres ("K"), nautical miles ("N") or miles. */
  distance(lat1: number, lon1: number, lat2: number, lon2: number, unit: string): number {
    const radians = (degrees: number) => (Math.PI * degrees) / 180;
    const cosine =
      Math.sin(radians(lat1)) * Math.sin(radians(lat2)) +
      Math.cos(radians(lat1)) * Math.cos(radians(lat2)) * Math.cos(radians(lon1 - lon2));
    const miles = ((Math.acos(Math.min(cosine, 1)) * 180) / Math.PI) * 60 * 1.1515;
    return miles * (unit === 'K' ? 1.609344 : unit === 'N' ? 0.8684 : 1);
  }

  getServiceColor(status: unknown): string {
    return (typeof status === 'string' && SERVICE_COLORS[status]) || 'bg-default';
  }

  /** True when the record holds nothing. */
  checkProperties(record: object): boolean {
    return Object.values(record).every((value) => !value);
  }

  /** False when any field of the record is missing. */
  checkObjectIfNull(record: object): boolean {
    return Object.values(record).every((value) => value !== null && value !== undefined);
  }

  /** False for no date and for the back office's empty date, the first day of year 1. */
  checkDateIfValid(date?: Date | string | null): boolean {
    return !!date && !String(date).includes('01 0001 00:00:00');
  }

  addDay(): Date {
    return getTomorrow();
  }

  checkRole(roles: readonly unknown[] | undefined, role: unknown): boolean {
    return !roles || roles.includes(role);
  }

  getLoginUserInfoObject(profile: { email?: string; uuid?: string }) {
    return { email: profile.email, uuid: profile.uuid };
  }

  // --- the way out of the Ramadan mode

  /** Asks for a rating of the app, unless one was given in the last seven days. */
  async openRatingModel() {
    if (this.isRatingOpen) return;
    const last = this.getLocalStorage('lastRateShown');
    if (last !== null && Date.now() - Number(last) <= SEVEN_DAYS) return this.leaveRamadanMode();
    this.isRatingOpen = true;
    await this.openRatingDialog().catch(() => this.leaveRamadanMode());
    this.isRatingOpen = false;
  }

  private async openRatingDialog() {
    const { RatingAppModelComponent } = await import('./rating/rating-app-model.component');
    const texts: Record<string, string> = this.translate.instant(
      ['likeApp', 'quickRating'].map((key) => `ramdan.labels.${key}`),
    );
    const modal = await this.modals.create({
      component: RatingAppModelComponent,
      backdropDismiss: false,
      htmlAttributes: { 'aria-label': Object.values(texts).join(' ') },
    });
    await modal.present();
    await modal.onDidDismiss();
  }

  leaveRamadanMode() {
    this.openNextPage('/home');
    this.setLocalStorage('isRamdanApp', false);
  }
}

/** Other protocols are those of the phone's apps. */
function toCompleteUrl(url: string): string {
  const completeUrl = /^(?!https?:)[a-z][a-z\d+-]*:/i.test(url) ? url : toWebUrl(url);
  if (!completeUrl) throw new Error(`No address: ${url}`);
  return completeUrl;
}
