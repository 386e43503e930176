import { Injectable } from '@angular/core';
import type { InAppBrowserPlugin, OpenWebViewOptions } from '@capgo/capacitor-inappbrowser';
import { Capacitor } from '@capacitor/core';
import { filter, firstValueFrom, fromEvent, map, Observable, Subject } from 'rxjs';
import { ConfirmLeaveApp, leaveApp } from './page-unload';

export interface ExternalPageEvent {
  /**
   * "loadstart": a page starts to load. "loaderror": a page cannot be loaded. "exit": the user or `close()` has closed
   * the browser.
   */
  type: 'loadstart' | 'loaderror' | 'exit';
  /** The URL of the external page. Empty if the browser does not report it. */
  url: string;
}

/** An external website that is open in the in-app browser or in another browser tab. */
export interface ExternalPage {
  readonly events: Observable<ExternalPageEvent>;
  /**
   * Brings the browser tab of the external website to the front. Does nothing on a phone, where the website always
   * covers the app.
   */
  focus(): void;
  close(): void;
}

type Emit = (type: ExternalPageEvent['type'], url?: string) => void;

/** Milliseconds after which the app closes a hidden website that has not reached the expected URL. */
const HIDDEN_WEBSITE_TIMEOUT = 30_000;
/** How often the app checks whether the user has closed a browser tab, in milliseconds. */
const CLOSED_CHECK_INTERVAL = 100;

@Injectable({ providedIn: 'root' })
export class BrowserService {
  /** Whether `open()` must run directly in a click handler, because web browsers otherwise block the new tab. */
  readonly needsUserActivation = !Capacitor.isNativePlatform();

  /**
   * Opens a URL in the in-app browser of a phone, or in a new browser tab. With `hidden`, the page loads in the
   * background.
   */
  open(
    url: string,
    { hidden = false, confirmLeaveApp }: { hidden?: boolean; confirmLeaveApp?: ConfirmLeaveApp } = {},
  ): ExternalPage {
    const events = new Subject<ExternalPageEvent>();
    const emit: Emit = (type, eventUrl = '') => {
      events.next({ type, url: eventUrl });
      if (type === 'exit') events.complete();
    };
    const doNothing = () => undefined;

    if (Capacitor.isNativePlatform()) return { events, close: openInAppBrowser(url, hidden, emit), focus: doNothing };
    if (hidden) return { events, close: openHiddenIframe(url, emit), focus: doNothing };
    const tab = window.open(url, '_blank');
    if (tab) return { events, ...watchBrowserTab(tab, emit) };

    // The browsers inside chat apps cannot open a new tab, so the URL must open in the tab of the app.
    void leaveApp(url, confirmLeaveApp);
    events.complete();
    return { events, close: doNothing, focus: doNothing };
  }

  /**
   * Opens an external website and closes it when it reaches a URL that `isExpected` accepts. Resolves with this URL, or
   * with undefined if the user closes the website earlier. On a phone, `hidden` loads the website in the background.
   */
  openUntil(url: string, isExpected: (url: string) => boolean, { hidden = false } = {}): Promise<string | undefined> {
    if (Capacitor.isNativePlatform()) return openInAppBrowserUntil(url, isExpected, hidden);
    return openTabUntil(url, isExpected);
  }

  /**
   * Opens a URL in the default browser or in the app that handles it. Resolves to false if the user decides to stay in
   * the app.
   */
  async openInDefaultApp(url: string): Promise<boolean> {
    if (Capacitor.isNativePlatform()) {
      const { AppLauncher } = await import('@capacitor/app-launcher');
      await AppLauncher.openUrl({ url });
      return true;
    }
    const tab = window.open(url, '_blank');
    if (!tab) return leaveApp(url);
    // Prevents the opened page from controlling this app.
    tab.opener = null;
    return true;
  }
}

/** Opens a website in the in-app browser of a phone until it reaches an expected URL. */
async function openInAppBrowserUntil(
  url: string,
  isExpected: (url: string) => boolean,
  hidden: boolean,
): Promise<string | undefined> {
  const { InAppBrowser } = await import('@capgo/capacitor-inappbrowser');
  let finish!: (lastUrl?: string) => void;
  const result = new Promise<string | undefined>((resolve) => (finish = resolve));
  const onUrl = (event: { url: string }) => {
    if (isExpected(event.url)) finish(event.url);
  };
  // The listeners must exist before the website opens, because the first URL may be the expected one.
  const listeners = await Promise.all([
    InAppBrowser.addListener('urlChangeEvent', onUrl),
    // The URL of another app. Hidden websites cannot open other apps themselves.
    InAppBrowser.addListener('customSchemeIntercepted', onUrl),
    InAppBrowser.addListener('closeEvent', () => finish()),
  ]);
  // The user cannot close a hidden website.
  if (hidden) setTimeout(finish, HIDDEN_WEBSITE_TIMEOUT);
  try {
    await InAppBrowser.openWebView(await getWebViewOptions(url, hidden));
    return await result;
  } finally {
    for (const listener of listeners) listener.remove();
    // Fails if the user has already closed the website.
    await InAppBrowser.close().catch(() => undefined);
  }
}

async function getWebViewOptions(url: string, hidden: boolean): Promise<OpenWebViewOptions> {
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
    preventDeeplink: hidden,
  };
}

/**
 * Opens a website in a new browser tab until it returns to this app. The script assets/authstate.js then sends its URL
 * to this tab.
 */
async function openTabUntil(url: string, isExpected: (url: string) => boolean): Promise<string | undefined> {
  const tab = window.open(url, '_blank');
  if (!tab) {
    // The browsers inside chat apps cannot open a new tab. There, the website replaces this app and opens it again.
    location.assign(url);
    return undefined;
  }
  const returnUrls = fromEvent<MessageEvent<string>>(window, 'message').pipe(
    filter(({ source, origin }) => source === tab && origin === location.origin),
    map(({ data }) => data),
  );
  const lastUrl = await firstValueFrom(returnUrls.pipe(filter(isExpected)));
  tab.close();
  return lastUrl;
}

/** Opens a page in the in-app browser and returns a function that closes it. */
function openInAppBrowser(url: string, hidden: boolean, emit: Emit): () => void {
  const webView = openWebView(url, hidden, emit);
  const onOpenError = () => {
    emit('loaderror', url);
    emit('exit');
  };
  webView.catch(onOpenError);
  const ignoreError = () => undefined;
  return () => void webView.then(({ close }) => close(), ignoreError);
}

/** Opens a URL in the in-app browser of a phone. */
async function openWebView(url: string, hidden: boolean, emit: Emit): Promise<{ close: () => Promise<unknown> }> {
  const { InAppBrowser } = await import('@capgo/capacitor-inappbrowser');
  // Events can arrive before the plugin returns the ID of the web view. The listeners therefore wait for this promise.
  let setWebViewId!: (id: string) => void;
  const webViewId = new Promise<string>((resolve) => (setWebViewId = resolve));
  const removeListeners = await addWebViewListeners(InAppBrowser, webViewId, emit);
  const opened = InAppBrowser.openWebView(await getWebViewOptions(url, hidden));
  opened.catch(removeListeners);
  const { id } = await opened;
  setWebViewId(id);
  return { close: () => InAppBrowser.close({ id }) };
}

/** Forwards the events of one web view to `emit` and returns a function that removes the listeners. */
async function addWebViewListeners(
  browser: InAppBrowserPlugin,
  webViewId: Promise<string>,
  emit: Emit,
): Promise<() => void> {
  const forwardEvent = async (event: { id?: string }, type: ExternalPageEvent['type'], eventUrl?: string) => {
    const id = await webViewId;
    // Each listener receives the events of all web views.
    const isFromOtherWebView = (event.id ?? id) !== id;
    if (isFromOtherWebView) return;
    if (type === 'exit') removeListeners();
    emit(type, eventUrl);
  };
  const removeListeners = () => listeners.forEach((listener) => listener.remove());
  const listeners = await Promise.all([
    browser.addListener('urlChangeEvent', (event) => forwardEvent(event, 'loadstart', event.url)),
    browser.addListener('customSchemeIntercepted', (event) => forwardEvent(event, 'loadstart', event.url)),
    browser.addListener('pageLoadError', (event) => forwardEvent(event, 'loaderror')),
    browser.addListener('closeEvent', (event) => forwardEvent(event, 'exit')),
  ]);
  return removeListeners;
}

/** Opens a URL in a hidden iframe and returns a function that removes the iframe. */
function openHiddenIframe(url: string, emit: Emit): () => void {
  const iframe = document.createElement('iframe');
  iframe.hidden = true;
  iframe.src = url;
  iframe.onload = () => {
    // The browser hides the URL of a page from another origin. Such a page counts as an error.
    const currentUrl = getSameOriginUrl(iframe.contentWindow);
    if (currentUrl) emit('loadstart', currentUrl);
    else emit('loaderror', url);
  };
  document.body.append(iframe);
  return () => {
    if (!iframe.isConnected) return;
    iframe.remove();
    emit('exit');
  };
}

/** Emits an event when the browser tab of an external website returns to a page of this app, or when it is closed. */
function watchBrowserTab(tab: Window, emit: Emit): Omit<ExternalPage, 'events'> {
  // The script assets/authstate.js sends its URL when the website returns to this app.
  const onReturn = ({ source, data }: MessageEvent) => {
    if (source === tab) emit('loadstart', data);
  };
  addEventListener('message', onReturn);
  // Browsers fire no event when another tab is closed.
  const closedCheck = setInterval(() => {
    if (!tab.closed) return;
    clearInterval(closedCheck);
    removeEventListener('message', onReturn);
    emit('exit');
  }, CLOSED_CHECK_INTERVAL);
  return { focus: () => tab.focus(), close: () => tab.close() };
}

/** Returns the URL of a page in an iframe. Returns an empty string if the page belongs to another origin. */
function getSameOriginUrl(iframeWindow: Window | null): string {
  try {
    const url = iframeWindow?.location.href ?? '';
    return url === 'about:blank' ? '' : url;
  } catch {
    // Browsers throw an error if the page belongs to another origin.
    return '';
  }
}
