import { Location } from '@angular/common';
import { HttpClient } from '@angular/common/http';
import { Component, computed, DOCUMENT, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationError, Router } from '@angular/router';
import { IonApp } from '@ionic/angular/ion-app';
import { IonMenu } from '@ionic/angular/ion-menu';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { delayWhen, filter, skip } from 'rxjs';
import { IdentityService } from '../accounts/identity.service';
import { DynamicClient } from '../api/dynamic';
import { AuthService } from '../common/auth/auth.service';
import { UserActivity } from '../common/auth/user-activity';
import { CommonService } from '../common/common.service';
import { DialogService } from '../common/dialog/dialog.service';
import { ignoreDoubleTaps } from '../common/double-taps';
import { blockFileDrops } from '../common/dropped-files';
import { LanguageService } from '../common/language.service';
import { Drafts } from '../common/navigation/drafts';
import { UnsavedChangesDialog } from '../common/navigation/leave-page.guard';
import { makeHiddenPagesInert } from '../common/navigation/inert-pages';
import { PageFocus } from '../common/navigation/page-focus';
import { LiveAnnouncer } from '../common/page/live-announcer';
import { ModalService } from '../common/page/modal.service';
import { SettingsService } from '../common/settings.service';
import { markBrokenImages } from '../common/broken-images';
import { DeepLinkService } from '../device/deep-link.service';
import { OrientationService } from '../device/orientation.service';
import { PlatformService } from '../device/platform.service';
import { PushMessage, PushService } from '../device/push.service';
import { TextZoomService } from '../device/text-zoom.service';
import { assetUrls } from '../asset-urls';
import { LoadingSpinnerComponent } from './loading-spinner.component';
import { AppShadowCssDirective } from './menu/app-shadow-css.directive';
import { MenuItem } from './menu/menu-item';
import { MenuComponent } from './menu/menu.component';
import { PageLoadError } from './page-load-error';
import { showStartError } from './start-error';

/** Maps large text sizes of the phone to smaller text sizes of the app, both in percent. */
const TEXT_ZOOM: Record<number, number> = { 170: 140, 150: 135, 130: 120 };
const MAX_TEXT_ZOOM = 145;
/** Priority of the handler that closes dialogs. The handler of Ionic has the priority 100. */
const DIALOG_PRIORITY = 101;
/** How long a page transition takes, in milliseconds. */
const PAGE_TRANSITION_TIME = 300;

/** Root component with the side menus and the router outlet. */
@Component({
  selector: 'app-root',
  imports: [
    AppShadowCssDirective,
    IonApp,
    IonMenu,
    IonRouterOutlet,
    LoadingSpinnerComponent,
    MenuComponent,
    TranslatePipe,
  ],
  templateUrl: './app.component.html',
  styles: `
    #main-content {
      position: absolute;
      inset: 0;
    }
    /* The progress bar appears only after 300 ms. Its colours are visible on light and dark headers. */
    .way {
      position: fixed;
      inset: var(--velmo-below-statusbar) 0 auto;
      z-index: 1000;
      overflow: hidden;
      height: 4px;
      background: var(--velmo-header);
      animation: appear 1ms 300ms both;
    }
    .way::before {
      display: block;
      height: 100%;
      background: var(--velmo-accent);
      content: '';
      animation: pass 1.4s ease-in-out infinite;
    }
    @keyframes appear {
      from {
        visibility: hidden;
      }
    }
    @keyframes pass {
      from {
        transform: translateX(calc(-100% * var(--velmo-way)));
      }
      to {
        transform: translateX(calc(100% * var(--velmo-way)));
      }
    }
  `,
})
export class AppComponent implements OnInit {
  private readonly document = inject(DOCUMENT);
  private readonly http = inject(HttpClient);
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly navigation = inject(NavController);
  private readonly toasts = inject(ToastController);
  private readonly platform = inject(PlatformService);
  private readonly orientation = inject(OrientationService);
  private readonly push = inject(PushService);
  private readonly textZoom = inject(TextZoomService);
  private readonly dynamicClient = inject(DynamicClient);
  private readonly auth = inject(AuthService);
  private readonly userActivity = inject(UserActivity);
  private readonly commonService = inject(CommonService);
  private readonly dialogs = inject(DialogService);
  private readonly modals = inject(ModalService);
  private readonly drafts = inject(Drafts);
  private readonly language = inject(LanguageService);
  private readonly settings = inject(SettingsService);
  private readonly identity = inject(IdentityService);
  private readonly pageLoadError = inject(PageLoadError);
  private readonly links = inject(DeepLinkService).links;

  readonly menuUrl = assetUrls['menu'];
  /** The menu opens from the right edge in both languages, so its left corners are rounded. */
  readonly menuCss = `
    .menu-inner {
      border-radius: 20px 0 0 20px;
      box-shadow: 0 12px 40px rgb(10 30 34 / 28%);
    }
  `;

  readonly hasRouterOutlet = this.auth.hasRouterOutlet;
  readonly hasStarted = signal(false);
  /** Whether the router is opening another page. Always false before the first page is visible. */
  readonly isNavigating = computed(() => this.hasStarted() && !!this.router.currentNavigation());
  readonly appPages = signal<MenuItem[]>([]);
  readonly currentUrl = signal('');
  readonly isRamadan = computed(() => this.currentUrl().includes('ramadan'));
  private readonly currentLang = toSignal(this.language.languageSubject);
  readonly isArabic = computed(() => this.currentLang() === 'ar');

  /** The URL with which the app was opened, or an empty string. */
  private readonly initialUrl = this.location.path();
  private latestPushToast?: HTMLIonToastElement;

  constructor() {
    // Must run first, so that no other code handles an ignored tap.
    ignoreDoubleTaps(this.document);
    inject(PageFocus).startManagingFocus();
    inject(LiveAnnouncer).announceLanguageChanges();
    inject(UnsavedChangesDialog).startProtectingBrowserTab();
    makeHiddenPagesInert(this.document);
    markBrokenImages(this.document);
    blockFileDrops(this.document);
    this.backButtonEvent();
    this.initializeApp();
    this.setTimeout();
    this.platform.resumeEvents.subscribe(() => {
      this.checkTheme();
      this.platformFont();
    });
  }

  ngOnInit() {
    // Despite its name, this method opens the start page.
    this.toggleRamdanApp();
    this.auth.autoLogin();
    this.reloadAccountOnLanguageChange();
    this.subscribeToRoutingChanges();
    this.observeNavigationErrors();
    this.setDefaultFontSize();
    this.setDefaultTheme();
    this.checkRotation();
  }

  /** Handles the back button of Android phones. */
  backButtonEvent() {
    // Ionic handles the back button like a tap outside the dialog, which does not close every dialog.
    this.platform.registerBackButtonHandler(DIALOG_PRIORITY, async (runNextHandler) => {
      const hasClosedDialog = await this.modals.closeTop();
      if (!hasClosedDialog) runNextHandler();
    });
    const lowestPriority = 0;
    this.platform.registerBackButtonHandler(lowestPriority, () => {
      switch (this.router.url) {
        case '/home':
          // Asks the user whether to close the app.
          return this.showDialog();
        case '/ramadan/landing-page':
          // Despite its name, this method leaves the Ramadan mode. It may ask for a rating first.
          return this.commonService.openRatingModel();
        default:
          return this.commonService.goBackPage();
      }
    });
  }

  /**
   * Loads the entries of the side menu. As soon as the phone is ready, applies its text size and requests the
   * permissions for push messages and for the downloads folder.
   */
  async initializeApp() {
    this.getMenuItems();
    await this.platform.waitUntilPlatformIsReady();
    this.setNotifications();
    this.platformFont();
    this.commonService.externalStoragePermission();
  }

  getMenuItems() {
    this.http.get<MenuItem[]>(this.menuUrl).subscribe({
      next: (pages) => this.appPages.set(pages),
      error: () => undefined,
    });
  }

  /**
   * Opens the start page: the Ramadan mode if the user has used it last and it is still published, otherwise the home
   * page or the tutorial.
   */
  toggleRamdanApp() {
    const wasInRamadanMode = this.commonService.getLocalStorage('isRamdanApp') === 'true';
    if (!wasInRamadanMode) return this.checkTutorialAndNavigate();
    this.dynamicClient.getRamadanPublish().subscribe({
      next: (response) => this.openRamadanModeOrHomePage(!!response?.publish),
      error: () => this.openRamadanModeOrHomePage(false),
    });
  }

  /** Opens the Ramadan mode if it is published. Otherwise opens the home page, or the tutorial for new users. */
  private openRamadanModeOrHomePage(isPublished: boolean) {
    this.commonService.showRamdanApp.next(isPublished);
    // The home page is visible during the API call, so the user may have opened another page from there.
    const hasOpenedOtherPage = !['/', '/home'].includes(this.router.url);
    if (hasOpenedOtherPage) return;
    if (isPublished) this.openStartPage('/ramadan');
    else this.checkTutorialAndNavigate();
  }

  /** Opens the home page, or the tutorial if the user has not seen it yet. */
  checkTutorialAndNavigate() {
    // The Ramadan mode may have ended since the last start. The next start must not open it again.
    this.commonService.setLocalStorage('isRamdanApp', false);
    const tutorialState = this.commonService.getLocalStorage('tutorial') ?? '0';
    const hasSeenTutorial = tutorialState !== '0';
    if (hasSeenTutorial) {
      this.openStartPage('/home');
      return;
    }
    // The tutorial changes this value to "1" at its end.
    this.commonService.setLocalStorage('tutorial', '0');
    this.openStartPage('/tutorial');
  }

  /** Opens the start page, unless the app was opened with the URL of another page. */
  private openStartPage(url: string) {
    if (!this.initialUrl) this.navigation.navigateRoot(url, { replaceUrl: true });
  }

  /**
   * Shows an error if the chunk of a page cannot be loaded: in a dialog above the visible page, or on the start screen
   * if it is the first page.
   */
  private observeNavigationErrors() {
    this.router.events.pipe(filter((event) => event instanceof NavigationError)).subscribe(({ url }) => {
      const isFirstPage = !this.hasStarted();
      if (isFirstPage) {
        // The router has removed the URL of the failed page, but the start screen has a button that loads it again.
        this.location.replaceState(url);
        showStartError();
      } else {
        this.pageLoadError.show(url);
      }
    });
  }

  /** Removes the splash screen when the first page is visible. From then on, the template renders the side menus. */
  completeAppStart() {
    if (this.hasStarted()) return;
    this.hasStarted.set(true);
    this.removeSplashScreen();
    this.resumeSignInFromLinks();
  }

  private removeSplashScreen() {
    // If the stylesheet has not loaded, the script assets/start.js has replaced the app with an error message. This message
    // is in the splash screen, so it must stay.
    const hasStartError = !this.document.querySelector('app-root');
    if (!hasStartError) this.document.getElementById('start')?.remove();
  }

  /**
   * Continues the sign-in when the app of the national digital identity returns to this app with a link. The link may
   * also have started this app.
   */
  private resumeSignInFromLinks() {
    this.links.subscribe((link) => this.identity.resumeSignIn(link));
  }

  setDefaultFontSize() {
    this.settings.changeFontSize(this.commonService.getLocalStorage('font') ?? 'normal');
  }

  /** Applies the stored theme. New users get the theme of the system. */
  setDefaultTheme() {
    this.settings.setFollowsSystemTheme(this.settings.followsSystemTheme);
  }

  checkTheme() {
    this.settings.applyTheme();
  }

  /** Applies the text size of the phone, but limits the larger sizes. */
  async platformFont() {
    const zoom = await this.textZoom.getTextSize();
    this.textZoom.setTextSize(Math.min(TEXT_ZOOM[zoom] ?? zoom, MAX_TEXT_ZOOM));
  }

  checkRotation() {
    this.orientation.isPortrait.subscribe((portrait) => {
      this.document.body.classList.toggle('landscap-mode', !portrait);
      this.commonService.landscapListner.next(!portrait);
    });
  }

  /** Loads the account again after each change of the language, because it contains texts in this language. */
  private reloadAccountOnLanguageChange() {
    // The first value is the current language.
    this.language.languageSubject.pipe(skip(1)).subscribe(() => this.auth.setUserContact());
  }

  /** Updates the state that depends on the URL of the visible page. */
  subscribeToRoutingChanges() {
    this.router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(() => {
      this.currentUrl.set(decodeURI(this.router.url));
      this.updateRamadanCssClass();
      // If the user closes the app in the Ramadan mode, the next start opens this mode again.
      this.commonService.setLocalStorage('isRamdanApp', this.isRamadan());
    });
  }

  /**
   * Adds the CSS class of the Ramadan mode immediately. Removes it only after the page transition, because the page that
   * the user leaves is still visible during the transition.
   */
  private updateRamadanCssClass() {
    const { classList } = this.document.body;
    if (this.isRamadan()) {
      classList.add('ramdanApp');
      return;
    }
    setTimeout(() => {
      if (!this.isRamadan()) classList.remove('ramdanApp');
    }, PAGE_TRANSITION_TIME);
  }

  /** Registers the app for push messages, and shows those that arrive while the app is open. */
  async setNotifications() {
    this.push.messages.subscribe((message) => {
      if (this.isForOpenApp(message)) this.presetNotificationToast(message);
    });
    const hasPermission = await this.push.hasPushPermission();
    // After a refusal, the phone shows no push messages, but the app still registers for them.
    if (!hasPermission) await this.push.requestPushPermission();
    await this.push.subscribeToTopic('all');
    // Registers this phone. The app itself does not need the token.
    await this.push.getMessagingToken();
  }

  /**
   * Whether the open app shows a push message. The name of the API field `show_notification` misleads: on Android, it
   * is "false" for the messages that the open app shows.
   */
  private isForOpenApp(message: PushMessage): boolean {
    return this.commonService.isIOSPlatform() || message['show_notification'] === 'false';
  }

  /** Shows a push message as a toast, in place of the previous push message. */
  async presetNotificationToast(message: PushMessage) {
    const toast = await this.toasts.create({
      header: message['title'] as string,
      message: message['body'] as string,
      color: 'dark',
      cssClass: 'notification-toast',
      position: 'top',
      duration: 2500,
    });
    this.latestPushToast?.dismiss();
    this.latestPushToast = toast;
    toast.present();
  }

  /** Asks the user whether to close the app, and closes it if they confirm. */
  async showDialog() {
    const messageKey = this.drafts.hasInput ? 'closingLosesForm' : 'descriptionCloseAppMessage';
    const result = await this.dialogs.showMessage('application.closingApp', `application.${messageKey}`, {
      confirm: true,
    });
    if (result === 'onConfirm') this.platform.exitApp();
  }

  /** Calls `onInactivity()` after 15 minutes without user activity. */
  setTimeout() {
    this.userActivity.whenInactive
      .pipe(
        // The user can still read the result of a submit that is running.
        delayWhen(() => this.commonService.whenSubmitsHaveEnded),
        takeUntilDestroyed(),
      )
      .subscribe(({ isOtherTabInUse }) => this.onInactivity(isOtherTabInUse));
  }

  /** Ends the session or deletes the input of visitors, because another person may use the device next. */
  private onInactivity(isOtherTabInUse: boolean) {
    const isVisitor = !this.auth.token;
    if (isVisitor) this.drafts.deleteInputOfVisitors(this.router.url);
    // All tabs share one session. It must not end while the user works in another tab.
    if (isOtherTabInUse) return;
    // A tab with the form of a visitor stays a visitor's tab, even if the user signs in in another tab.
    if (isVisitor) this.auth.removeStoredSession();
    else this.auth.expireSession();
  }
}
