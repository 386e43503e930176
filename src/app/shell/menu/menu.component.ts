import { afterNextRender, Component, computed, ElementRef, inject, Injector, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { AuthService } from '../../common/auth/auth.service';
import { CommonService } from '../../common/common.service';
import { HappinessMeterService } from '../../common/happiness-meter/happiness-meter.service';
import { LanguageService } from '../../common/language.service';
import { menuConstants } from '../../common/menu-constants';
import { settings } from '../../settings';
import { MenuItem } from './menu-item';

/** Content of the side menu. Displays one menu level at a time. */
@Component({
  selector: 'app-menu',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './menu.component.html',
  styleUrl: './menu.component.css',
  host: { '(document:ionDidClose)': 'path.set([])', '(keydown.tab)': 'keepFocusInMenuOnTab($event)' },
})
export class MenuComponent {
  private readonly auth = inject(AuthService);
  private readonly commonService = inject(CommonService);
  private readonly happinessMeter = inject(HappinessMeterService);
  private readonly language = inject(LanguageService);
  private readonly translate = inject(TranslateService);
  private readonly injector = inject(Injector);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  /** The menu entries of the top level. */
  readonly currentPages = input.required<MenuItem[]>();
  readonly currentUrl = input.required<string>();

  readonly isAuthenticated = toSignal(this.auth.isAuth, { requireSync: true });
  readonly version = menuConstants.version;
  readonly date = menuConstants.date;

  /** The parent entries of the visible menu level, starting with the top level. */
  protected readonly path = signal<MenuItem[]>([]);
  readonly currentParent = computed(() => this.path().at(-1));
  readonly visibleItems = computed(() => {
    const entries = this.currentParent()?.children ?? this.currentPages();
    return entries.filter((entry) => (this.isAuthenticated() ? !entry.showInGLobalOnly : !entry.isAuth));
  });

  /**
   * Moves the focus from the last button of the menu to the first one when the user presses Tab, so that the focus
   * stays in the open menu.
   */
  protected keepFocusInMenuOnTab(event: Event) {
    const buttons = this.element.querySelectorAll('button');
    const isLastButton = event.target === buttons[buttons.length - 1];
    if (!isLastButton) return;
    event.preventDefault();
    buttons[0].focus();
  }

  closeMenu() {
    this.commonService.closeMenu();
  }

  /** Whether a menu entry, or one of its children, links to the visible page. */
  isActiveLink(menuItem: MenuItem): boolean {
    if (menuItem.hasChildren) return !!menuItem.children?.some((child) => this.isActiveLink(child));
    return !!menuItem.url && menuItem.url === this.currentUrl();
  }

  onMenuItemClick(menuItem: MenuItem) {
    if (menuItem.action) this.action(menuItem.action);
    else this.navigateLink(menuItem);
  }

  navigateLink(menuItem: MenuItem) {
    if (menuItem.hasChildren) return this.showMenuLevel([...this.path(), menuItem]);
    this.openPageUrl(menuItem);
    this.closeMenu();
  }

  navigateBackToParent() {
    const closedParent = this.currentParent();
    this.showMenuLevel(this.path().slice(0, -1), closedParent);
  }

  /** Shows another level of the menu. `closedParent` is the entry whose children were visible before. */
  private showMenuLevel(parentItems: MenuItem[], closedParent?: MenuItem) {
    this.path.set(parentItems);
    afterNextRender(() => this.focusEntryOrTitle(closedParent), { injector: this.injector });
  }

  /** Focuses an entry of the visible menu level, or the menu title if this level does not contain the entry. */
  private focusEntryOrTitle(menuItem?: MenuItem) {
    const entryButtons = this.element.querySelectorAll<HTMLElement>('.entries button');
    const entryIndex = this.visibleItems().findIndex((item) => item === menuItem);
    const title = this.element.querySelector('h2');
    // The buttons have the same order as the entries. Without the entry, the index is -1, and there is no button.
    const focusTarget = entryButtons[entryIndex] ?? title;
    focusTarget?.focus();
  }

  /** Opens an app store in the default app, an external website in the in-app browser, or a page of this app. */
  openPageUrl(menuItem: MenuItem) {
    if (menuItem.openAppInStores) {
      const { ios, android } = settings.stores[menuItem.openAppInStores];
      this.commonService.openInAppBrowserInSystem(this.commonService.isIOSPlatform() ? ios : android);
    } else if (menuItem.isExternal) {
      this.commonService.openInAppBrowser(menuItem.url);
    } else {
      this.commonService.openNextPage(menuItem.url);
    }
  }

  openLink(path: string, queryParams?: Record<string, string>) {
    this.commonService.openNextPage(path, queryParams);
    this.closeMenu();
  }

  onLogout() {
    this.closeMenu();
    this.auth.logout();
  }

  action(actionName: MenuItem['action']) {
    if (actionName === 'openHappinessMeter') this.openHappinessMeter();
    else if (actionName === 'shareApp') this.shareAppLink();
    else this.openLiveChat();
  }

  openHappinessMeter() {
    this.closeMenu();
    this.happinessMeter.openHappinessMeter({ isGlobal: true, hideConfirmationPopup: true });
  }

  shareAppLink() {
    const { ios, android } = settings.stores.thisApp;
    const title = this.translate.instant('header.velmoApp.title');
    this.commonService.socialShare(title, this.commonService.isIOSPlatform() ? ios : android);
  }

  openLiveChat() {
    const { liveChatEnglish, liveChatArabic } = menuConstants;
    this.commonService.openInAppBrowser(this.language.getCurrentLang() === 'en' ? liveChatEnglish : liveChatArabic);
  }
}
