import { afterNextRender, DOCUMENT, inject, Injectable, Injector } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslateService } from '@ngx-translate/core';
import {
  BehaviorSubject,
  catchError,
  debounceTime,
  defer,
  finalize,
  first,
  Observable,
  of,
  Subject,
  takeUntil,
} from 'rxjs';
import { BrowserService } from '../device/browser.service';
import { ClipboardService } from '../device/clipboard.service';
import { FileDownloadService } from '../device/file-download.service';
import { toFileName } from '../device/file-names';
import { PlatformService } from '../device/platform.service';
import { PrintService } from '../device/print.service';
import { ShareService } from '../device/share.service';
import { toWebUrl } from './web-urls';
import { PageHistory } from './navigation/page-history';
import { closesOnlyByButton, ModalService } from './page/modal.service';
import { storage } from './storage';
import { getTomorrow } from './tomorrow';

const SEVEN_DAYS = 604_800_000;
const DAY = 86_400_000;
const DAYS_PER_YEAR = 365.25;
/** How long the user can read the result of a submit before an automatic sign-out, in milliseconds. */
const RESULT_READING_TIME = 30_000;
/** How long a browser takes to show a new tab, in milliseconds. */
const TAB_OPENING_TIME = 300;
/** Length of one degree on the surface of the earth. A degree has 60 minutes, each of them one nautical mile. */
const MILES_PER_DEGREE = 60 * 1.1515;
/** Length of a mile in kilometres (K) and in nautical miles (N). */
const UNITS_PER_MILE: Record<string, number> = { K: 1.609344, N: 0.8684 };

/** CSS class of each request status, by the status code of the back office. */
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

/** Helper functions for all pages, such as the loading overlay, toasts, storage and downloads. */
@Injectable({ providedIn: 'root' })
export class CommonService {
  private readonly document = inject(DOCUMENT);
  private readonly injector = inject(Injector);
  private readonly history = inject(PageHistory);
  private readonly navController = inject(NavController);
  private readonly menus = inject(MenuController);
  private readonly modals = inject(ModalService);
  private readonly toasts = inject(ToastController);
  private readonly translate = inject(TranslateService);
  private readonly platform = inject(PlatformService);
  private readonly browser = inject(BrowserService);
  private readonly files = inject(FileDownloadService);
  private readonly sharing = inject(ShareService);
  private readonly clipboard = inject(ClipboardService);
  private readonly printer = inject(PrintService);

  /** Whether the loading overlay is visible. */
  readonly loadingChange = new BehaviorSubject(false);
  readonly landscapListner = new BehaviorSubject(false);
  readonly showRamdanApp = new BehaviorSubject(false);
  readonly successUaepassUrl = new BehaviorSubject<string | null>(null);

  /** Resolves when the side menu has finished opening. */
  private menuOpening: Promise<unknown> = Promise.resolve();
  private latestToast?: HTMLIonToastElement;
  /** Number of running tasks that need the loading overlay. */
  private overlayCount = 0;
  private readonly runningSubmits = new BehaviorSubject(0);
  private readonly sessionEnd = new Subject<void>();
  private isOpeningWebsite = false;
  /** URLs of the files that are being downloaded. */
  private readonly activeDownloads = new Set<string>();

  /** Whether the loading overlay is visible. */
  get showLoader(): boolean {
    return this.overlayCount > 0;
  }

  /**
   * Shows the loading overlay until `hideLoadingScreen` has been called as often as this method. Prefer
   * `withLoadingOverlay`, which hides the overlay automatically.
   */
  showLoadingScreen() {
    this.overlayCount++;
    this.loadingChange.next(this.showLoader);
  }

  hideLoadingScreen() {
    this.overlayCount--;
    this.loadingChange.next(this.showLoader);
  }

  /** Shows the loading overlay while an API call is running. Cancels the call when the session ends. */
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
   * Submits data to the back office and shows the loading overlay. Resolves with the response, or with `undefined` if
   * the API call fails. Never resolves if the session ends, because the page no longer exists then. Shows no error
   * message, because the messages of the callers differ.
   */
  send<T>(request: Observable<T>): Promise<T | undefined> {
    // An automatic sign-out waits until no submit is running.
    this.runningSubmits.next(this.runningSubmits.value + 1);
    const response = request.pipe(
      first(null, undefined),
      catchError(() => of(undefined)),
    );
    return new Promise((resolve) =>
      this.withLoadingOverlay(response)
        .pipe(finalize(() => this.runningSubmits.next(this.runningSubmits.value - 1)))
        .subscribe(resolve),
    );
  }

  /** Emits at once if no submit is running. Otherwise, emits when the user has had time to read the result. */
  get whenSubmitsHaveEnded(): Observable<unknown> {
    if (this.runningSubmits.value === 0) return of(undefined);
    return this.runningSubmits.pipe(
      debounceTime(RESULT_READING_TIME),
      first((count) => count === 0),
    );
  }

  /** Cancels all API calls with a loading overlay and closes the side menu. */
  cancelApiCallsAndCloseMenu() {
    this.sessionEnd.next();
    this.closeMenu();
  }

  getLocalStorage(key: string): string | null {
    return storage.get(key);
  }

  setLocalStorage(key: string, value: unknown) {
    storage.set(key, value);
  }

  removeLocalStorageKey(key: string) {
    storage.remove(key);
  }

  openNextPage(urlOrCommands: string | unknown[], queryParams?: Record<string, unknown>) {
    return this.navController.navigateForward(urlOrCommands as string, { queryParams });
  }

  /**
   * Opens a page instead of the visible page, so that the back arrow skips the visible page. Returns false if a route
   * guard prevents it.
   */
  replacePage(url: string): Promise<boolean> {
    return this.history.replaceVisiblePage(url);
  }

  /** Opens the previous page. Asks the user first if this discards their input. */
  goBackPage() {
    this.history.back();
  }

  /** Opens the side menu for a language. Each language has its own side menu. */
  async openMenu(lang: string | null) {
    const [menuId, otherMenuId] = lang === 'ar' ? ['arabic', 'eng'] : ['eng', 'arabic'];
    // Waits until Angular has rendered the side menus, because the user may tap the menu button earlier.
    await new Promise<void>((resolve) => afterNextRender(resolve, { injector: this.injector }));
    await this.menus.enable(false, otherMenuId);
    await this.menus.enable(true, menuId);
    this.menuOpening = this.menus.open(menuId);
    await this.menuOpening;
  }

  /** Closes the side menu. If it is still opening, closes it afterwards. Returns false if no menu was open. */
  async closeMenu(): Promise<boolean> {
    // Ionic ignores close() while the menu is still opening.
    await this.menuOpening;
    const openMenu = await this.menus.getOpen();
    await openMenu?.close();
    return !!openMenu;
  }

  closeKeyboad(event: KeyboardEvent) {
    if (event.key === 'Enter') (event.target as HTMLElement).blur();
  }

  isAndroidPlatform(): boolean {
    return this.platform.isAndroid();
  }

  isIOSPlatform(): boolean {
    return this.platform.isIOS();
  }

  isPhone(): boolean {
    return this.isAndroidPlatform() || this.isIOSPlatform();
  }

  /** Shows a toast and resolves when it has closed. */
  async showToast(message: string, options?: ToastOptions): Promise<void> {
    const toast = await this.presentToast(message, options);
    await toast.onDidDismiss();
  }

  /** Shows a toast instead of the previous one. Resolves when it is visible. */
  private async presentToast(message: string, { duration, cssClass }: ToastOptions = {}) {
    const toast = await this.toasts.create({ message, duration, cssClass, color: 'dark', position: 'bottom' });
    this.latestToast?.dismiss();
    this.latestToast = toast;
    await toast.present();
    return toast;
  }

  /** Shows a short message above a form. */
  async showMessageBar(message: string): Promise<void> {
    await this.presentToast(message, { duration: 2500, cssClass: 'bar-msg' });
  }

  openInAppBrowser(url?: string | null) {
    return this.openExternalWebsite(url, (completeUrl) => this.browser.open(completeUrl));
  }

  openInAppBrowserInSystem(url?: string | null) {
    return this.openExternalWebsite(url, (completeUrl) => this.browser.openInDefaultApp(completeUrl));
  }

  /**
   * Opens an external website, and tells the user in a toast that they leave the app. Ignores a second tap. `openOnPhone`
   * opens the URL in the phone app. In a web browser, all websites open in a new tab.
   */
  private async openExternalWebsite(url: string | null | undefined, openOnPhone: (completeUrl: string) => unknown) {
    if (!url || this.isOpeningWebsite) return;
    this.isOpeningWebsite = true;
    try {
      const completeUrl = toCompleteUrl(url);
      const isInWebBrowser = this.browser.needsUserActivation;
      if (isInWebBrowser) {
        // The tab opens before the toast, because browsers block a tab that does not open directly after the tap.
        await this.browser.openInDefaultApp(completeUrl);
        await this.showRedirectionToastIfAppIsVisible();
      } else {
        await this.showRedirectionToast();
        openOnPhone(completeUrl);
      }
    } catch {
      this.showGenericError();
    } finally {
      this.isOpeningWebsite = false;
    }
  }

  /** Shows the redirection toast after a new browser tab has opened, unless the new tab hides the app. */
  private async showRedirectionToastIfAppIsVisible() {
    // `document.hidden` changes only when the browser has shown the new tab.
    await new Promise((resolve) => setTimeout(resolve, TAB_OPENING_TIME));
    if (!this.document.hidden) this.showRedirectionToast();
  }

  private showRedirectionToast(): Promise<void> {
    return this.showToast(this.translate.instant('ramdan.labels.redirectionToast'), { duration: 1500 });
  }

  /** Shows the toast "Something went wrong". */
  showGenericError() {
    this.showToast(this.translate.instant('generic-error.text'), { duration: 3000 });
  }

  /**
   * Saves a document in the downloads folder of the device. Does nothing if the document is already being downloaded.
   */
  async downloadFile(file: { name?: string; fileName?: string }, url?: string) {
    if (!url) return this.showMessageBar(this.translate.instant('not-found.noItemsFound'));
    if (this.activeDownloads.has(url)) return;
    this.activeDownloads.add(url);
    await this.downloadWithToasts(file, url).finally(() => this.activeDownloads.delete(url));
  }

  private async downloadWithToasts(file: { name?: string; fileName?: string }, url: string) {
    if (!this.files.canSaveDownloads) return this.browser.openInDefaultApp(url);
    const hasPermission = await this.externalStoragePermission();
    if (!hasPermission) {
      return this.showMessageBar(this.translate.instant('forms.notifications.submit.enableStorage'));
    }

    const progressToast = await this.presentToast(this.translate.instant('forms.labels.fileIsDownloading'));
    const fileName = toFileName(file.name || file.fileName || '');
    const isDownloaded = await isFulfilled(this.files.download(url, fileName));
    await progressToast.dismiss();
    if (isDownloaded) this.showDownloadSuccess();
    else this.showGenericError();
  }

  private showDownloadSuccess() {
    const messageKey = this.files.savesDownloadsToAppFolder
      ? 'forms.labels.fileDownloadedSuccessfullyIOS'
      : 'forms.labels.fileDownloadedSuccessfully';
    this.showToast(this.translate.instant(messageKey), { duration: 3000 });
  }

  externalStoragePermission() {
    return this.files.requestStoragePermission();
  }

  /** Shares a link, or copies it if the device cannot share. */
  async socialShare(title: string, url: string) {
    const isShared = await this.sharing.share(title, url);
    if (!isShared) await this.copyToClipBoard(url);
  }

  async copyToClipBoard(text: string) {
    const isCopied = await isFulfilled(this.clipboard.copy(text));
    if (!isCopied) return this.showGenericError();
    this.showToast(this.translate.instant('forms.labels.dataCopied'), { duration: 1000 });
  }

  /** Prints the element `#printSection` of the visible page. */
  printData() {
    const markup = this.document.querySelector('#printSection:not([inert] *)')?.innerHTML.replace(/[\r\n]/g, '');
    if (markup) this.printer.print(markup);
  }

  calculateAge(birthDate: Date | string): number {
    return Math.floor(Math.abs(Date.now() - new Date(birthDate).getTime()) / DAY / DAYS_PER_YEAR);
  }

  /**
   * Returns the distance between two places on the earth. The unit is "K" for kilometres, "N" for nautical miles, or
   * any other text for miles.
   */
  distance(latitude1: number, longitude1: number, latitude2: number, longitude2: number, unit: string): number {
    const toRadians = (degrees: number) => (Math.PI * degrees) / 180;
    // Spherical law of cosines: the cosine of the angle between both places, seen from the centre of the earth.
    const cosine =
      Math.sin(toRadians(latitude1)) * Math.sin(toRadians(latitude2)) +
      Math.cos(toRadians(latitude1)) * Math.cos(toRadians(latitude2)) * Math.cos(toRadians(longitude1 - longitude2));
    // Rounding can make the cosine of two equal places larger than 1, for which acos() returns NaN.
    const degrees = (Math.acos(Math.min(cosine, 1)) * 180) / Math.PI;
    const miles = degrees * MILES_PER_DEGREE;
    const unitsPerMile = UNITS_PER_MILE[unit] ?? 1;
    return miles * unitsPerMile;
  }

  /** Returns the CSS class for the colour of a request status. */
  getServiceColor(requestStatus: unknown): string {
    return (typeof requestStatus === 'string' && SERVICE_COLORS[requestStatus]) || 'bg-default';
  }

  /** Whether all properties of a record are empty. */
  checkProperties(record: object): boolean {
    return Object.values(record).every((value) => !value);
  }

  /** Whether no property of a record is null or undefined. */
  checkObjectIfNull(record: object): boolean {
    return Object.values(record).every((value) => value !== null && value !== undefined);
  }

  /** Whether a date is set. The back office sends the year 1 for an empty date. */
  checkDateIfValid(date?: Date | string | null): boolean {
    return !!date && !String(date).includes('01 0001 00:00:00');
  }

  addDay(): Date {
    return getTomorrow();
  }

  checkRole(allowedRoles: readonly unknown[] | undefined, userRole: unknown): boolean {
    return !allowedRoles || allowedRoles.includes(userRole);
  }

  getLoginUserInfoObject(profile: { email?: string; uuid?: string }) {
    return { email: profile.email, uuid: profile.uuid };
  }

  /**
   * Leaves the Ramadan mode of the app, but first asks the user to rate the app. Does not ask users who have rated the app
   * in the last seven days.
   */
  async openRatingModel() {
    const lastRating = this.getLocalStorage('lastRateShown');
    const hasRatedRecently = lastRating !== null && Date.now() - Number(lastRating) <= SEVEN_DAYS;
    if (hasRatedRecently) return this.leaveRamadanMode();
    try {
      // The modal leaves the Ramadan mode when the user closes it.
      await this.openAppRatingModal();
    } catch {
      // The modal could not be loaded, for example because the user is offline.
      this.leaveRamadanMode();
    }
  }

  private async openAppRatingModal() {
    const { RatingAppModelComponent } = await import('./rating/rating-app-model.component');
    const title = this.translate.instant('ramdan.labels.likeApp');
    const message = this.translate.instant('ramdan.labels.quickRating');
    await this.modals.open(RatingAppModelComponent, `${title} ${message}`, closesOnlyByButton);
  }

  leaveRamadanMode() {
    this.openNextPage('/home');
    this.setLocalStorage('isRamdanApp', false);
  }
}

/** Resolves with `true` if a promise is fulfilled, and with `false` if it is rejected. */
const isFulfilled = (promise: Promise<unknown>): Promise<boolean> =>
  promise.then(
    () => true,
    () => false,
  );

/** Adds the missing protocol or host to a URL. URLs that open another app, such as "tel:", stay unchanged. */
function toCompleteUrl(url: string): string {
  const opensOtherApp = /^(?!https?:)[a-z][a-z\d+-]*:/i.test(url);
  const completeUrl = opensOtherApp ? url : toWebUrl(url);
  if (!completeUrl) throw new Error(`Invalid URL: ${url}`);
  return completeUrl;
}
