import { Injectable } from '@angular/core';
import type { OpenWebViewOptions } from '@capgo/capacitor-inappbrowser';
import { Capacitor } from '@capacitor/core';
import {
  filter,
  firstValueFrom,
  fromEvent,
  map,
  merge,
  NEVER,
  Observable,
  ReplaySubject,
  takeUntil,
  takeWhile,
  timer,
} from 'rxjs';
import { pluginEvents } from './plugin-events';

/** Milliseconds after which the app closes a hidden website that has not reached the expected URL. */
const HIDDEN_WEBSITE_TIMEOUT = 30_000;

interface WebsiteOptions {
  /** Loads the website in the background, for example to sign the user out there. Only phones support this. */
  hidden?: boolean;
  /** Asks whether the website may replace the app, if the browser cannot open a new tab. */
  canReplaceApp?: () => Promise<boolean>;
}

/** Opens external websites and other apps. */
@Injectable({ providedIn: 'root' })
export class BrowserService {
  /** Whether websites must open directly in a click handler, because web browsers otherwise block the new tab. */
  readonly needsUserActivation = !Capacitor.isNativePlatform();
  /** Whether `openUntil()` can load a website without showing it. Only the in-app browser of phones can do this. */
  readonly canOpenHiddenWebsites = Capacitor.isNativePlatform();

  /** Opens a website in the in-app browser of a phone, or in a new browser tab. */
  async open(url: string): Promise<void> {
    if (!Capacitor.isNativePlatform()) return this.openInDefaultApp(url);
    const { InAppBrowser } = await import('@capgo/capacitor-inappbrowser');
    await InAppBrowser.openWebView(await getWebViewOptions(url));
  }

  /**
   * Opens an external website and closes it when it reaches a URL that `isExpected` accepts. Resolves with this URL, or
   * with undefined if the in-app browser closes earlier.
   */
  openUntil(
    url: string,
    isExpected: (url: string) => boolean,
    { hidden = false, canReplaceApp = async () => true }: WebsiteOptions = {},
  ): Promise<string | undefined> {
    if (Capacitor.isNativePlatform()) return openInAppBrowserUntil(url, isExpected, hidden);
    return openTabUntil(url, isExpected, canReplaceApp);
  }

  /** Opens a URL in the default browser or in the app that handles it. */
  async openInDefaultApp(url: string): Promise<void> {
    if (Capacitor.isNativePlatform()) {
      const { AppLauncher } = await import('@capacitor/app-launcher');
      await AppLauncher.openUrl({ url });
      return;
    }
    const tab = window.open(url, '_blank');
    if (!tab) {
      // The browsers inside chat apps cannot open a new tab, so the website replaces this app.
      location.assign(url);
      return;
    }
    // Prevents the opened page from controlling this app.
    tab.opener = null;
  }
}

/**
 * Opens a website in the in-app browser of a phone until it reaches an expected URL. Returns this URL, or undefined if the
 * website ends earlier.
 */
async function openInAppBrowserUntil(
  url: string,
  isExpected: (url: string) => boolean,
  hidden: boolean,
): Promise<string | undefined> {
  const { InAppBrowser } = await import('@capgo/capacitor-inappbrowser');
  const options = await getWebViewOptions(url, hidden);
  // Starts to listen before the website opens, because its first URL may be the expected one.
  const events = new ReplaySubject<WebsiteEvent>();
  const subscription = getWebsiteEvents(InAppBrowser, hidden).subscribe(events);
  try {
    const { id } = await InAppBrowser.openWebView(options);
    const expectedUrl = await findExpectedUrl(events.pipe(filter((event) => event.id === id)), isExpected, hidden);
    // Fails if the user has already closed the website. Without the ID, the plugin would close the latest website.
    await InAppBrowser.close({ id }).catch(() => undefined);
    return expectedUrl;
  } finally {
    subscription.unsubscribe();
  }
}

/** Event of a website in the in-app browser. */
interface WebsiteEvent {
  /** Identifies the website, because the user can open another one while a hidden website is open. */
  id?: string;
  /** URL that the website opens, also that of another app. */
  url?: string;
  hasEnded?: boolean;
}

/** Emits the events of all websites in the in-app browser. */
function getWebsiteEvents(
  browser: typeof import('@capgo/capacitor-inappbrowser').InAppBrowser,
  hidden: boolean,
): Observable<WebsiteEvent> {
  const visits = merge(
    pluginEvents<WebsiteEvent>((next) => browser.addListener('urlChangeEvent', next)),
    // The URL of another app, such as "uaepass://…".
    pluginEvents<WebsiteEvent>((next) => browser.addListener('customSchemeIntercepted', next)),
  );
  const closings = pluginEvents<WebsiteEvent>((next) => browser.addListener('closeEvent', next));
  const errors = pluginEvents<WebsiteEvent>((next) => browser.addListener('pageLoadError', next));
  // The user can neither see nor close a hidden website, so it also ends after an error.
  const ends = hidden ? merge(closings, errors) : closings;
  return merge(visits, ends.pipe(map(({ id }) => ({ id, hasEnded: true }))));
}

/** Resolves with the first expected URL that the website opens, or with undefined if the website ends earlier. */
function findExpectedUrl(
  events: Observable<WebsiteEvent>,
  isExpected: (url: string) => boolean,
  hidden: boolean,
): Promise<string | undefined> {
  const expectedUrls = events.pipe(
    takeWhile(({ hasEnded }) => !hasEnded),
    map(({ url }) => url ?? ''),
    filter(isExpected),
    takeUntil(hidden ? timer(HIDDEN_WEBSITE_TIMEOUT) : NEVER),
  );
  return firstValueFrom(expectedUrls, { defaultValue: undefined });
}

async function getWebViewOptions(url: string, hidden = false): Promise<OpenWebViewOptions> {
  const { BackgroundColor, ToolBarType } = await import('@capgo/capacitor-inappbrowser');
  return {
    url,
    hidden,
    toolbarType: ToolBarType.COMPACT,
    visibleTitle: false,
    title: '',
    // Keeps the page content above the navigation bar of the phone.
    enabledSafeBottomMargin: true,
    backgroundColor: BackgroundColor.WHITE,
    // Opens downloaded files in the file viewer of the phone.
    handleDownloads: true,
    // The back button of the phone navigates back within the website before it closes the in-app browser.
    activeNativeNavigationForWebview: true,
    // A hidden website must not open other apps. The plugin only reports their URLs.
    preventDeeplink: hidden,
  };
}

/**
 * Opens a website in a new browser tab until it redirects to this app, and returns the URL of the redirect. If the user
 * closes the new tab earlier, the Promise stays pending.
 */
async function openTabUntil(
  url: string,
  isExpected: (url: string) => boolean,
  canReplaceApp: () => Promise<boolean>,
): Promise<string | undefined> {
  // Must run without a delay after the click, because Safari otherwise blocks the new tab.
  const tab = window.open(url, '_blank');
  if (!tab) {
    // The browsers inside chat apps cannot open a new tab, so the website replaces this app. The app starts again when
    // the website redirects to it, and gets the result from the URL.
    if (await canReplaceApp()) location.assign(url);
    return undefined;
  }
  const expectedUrl = await waitForMessage(tab, isExpected);
  tab.close();
  return expectedUrl;
}

/** Resolves with the expected URL, which the script assets/authstate.js in the new tab sends to this tab as a message. */
function waitForMessage(tab: Window, isExpected: (url: string) => boolean): Promise<string> {
  const redirectUrls = fromEvent<MessageEvent<string>>(window, 'message').pipe(
    filter(({ source, origin }) => source === tab && origin === location.origin),
    map(({ data }) => data),
  );
  return firstValueFrom(redirectUrls.pipe(filter(isExpected)));
}
