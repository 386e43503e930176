import { Injectable } from '@angular/core';
import type { InAppBrowserPlugin } from '@capgo/capacitor-inappbrowser';
import { Capacitor } from '@capacitor/core';
import { Observable, Subject } from 'rxjs';
import { ConfirmLeaveApp, leaveApp } from './page-unload';

export interface ExternalPageEvent {
  /** A page begins to load, a page could not be loaded, the browser is closed (by the user or by `close`). */
  type: 'loadstart' | 'loaderror' | 'exit';
  /** The address that begins to load. */
  url: string;
}

/** A page of somebody else's, open in the app. */
export interface ExternalPage {
  readonly events: Observable<ExternalPageEvent>;
  /** Brings it forward again; on the phone it never lies behind the app. */
  focus(): void;
  close(): void;
}

type Emit = (type: ExternalPageEvent['type'], url?: string) => void;

/** How often it is looked whether a window in the browser has been closed. */
const CLOSED_CHECK_INTERVAL = 100;

@Injectable({ providedIn: 'root' })
export class BrowserService {
  /** Outside of the installed app a window opens in the tap itself, or not at all. */
  readonly needsUserActivation = !Capacitor.isNativePlatform();

  /**
   * Opens an address in the in-app browser; a hidden one works without being seen. A browser that opens no window, as those of
   * chats, shows it in the place of the app, if that may end.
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

    // The in-app browsers of chat apps open no tabs.
    void leaveApp(url, confirmLeaveApp);
    events.complete();
    return { events, close: doNothing, focus: doNothing };
  }

  /**
   * Hands an address to the system, which opens it in its browser or in the app that it belongs to. Answers false where the
   * person would rather stay.
   */
  async openInSystem(url: string): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) {
      const page = window.open(url, '_blank');
      if (!page) return leaveApp(url);
      // what is open there has no hold on the app
      page.opener = null;
      return true;
    }
    const { AppLauncher } = await import('@capacitor/app-launcher');
    await AppLauncher.openUrl({ url });
    return true;
  }
}

/** Opens a web view of the in-app browser and returns a function that closes it. */
function openInAppBrowser(url: string, hidden: boolean, emit: Emit): () => void {
  const webView = openWebView(url, hidden, emit);
  webView.catch(() => {
    emit('loaderror', url);
    emit('exit');
  });
  return () => {
    webView.then(
      ({ close }) => close(),
      () => undefined,
    );
  };
}

async function openWebView(url: string, hidden: boolean, emit: Emit): Promise<{ close: () => Promise<unknown> }> {
  const { BackgroundColor, InAppBrowser, ToolBarType } = await import('@capgo/capacitor-inappbrowser');
  let setWebViewId!: (id: string) => void;
  const webViewId = new Promise<string>((resolve) => (setWebViewId = resolve));
  const removeListeners = await addWebViewListeners(InAppBrowser, webViewId, emit);
  const opened = InAppBrowser.openWebView({
    url,
    hidden,
    toolbarType: ToolBarType.COMPACT,
    visibleTitle: false,
    title: '',
    // Keeps the end of the page above the navigation bar of the phone.
    enabledSafeBottomMargin: true,
    backgroundColor: BackgroundColor.WHITE,
    // Opens downloaded files in the file viewer of the phone.
    handleDownloads: true,
    // The back button navigates back within the page before it closes the browser.
    activeNativeNavigationForWebview: true,
    // A hidden page must not open other apps. It emits the URL of the other app instead.
    preventDeeplink: hidden,
  });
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
    // The plugin sends the events of all web views to every listener.
    const id = await webViewId;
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

/** In the browser a hidden page is a frame without size; only pages of the same origin tell their address. */
function openHiddenIframe(url: string, emit: Emit): () => void {
  const frame = document.createElement('iframe');
  frame.hidden = true;
  frame.src = url;
  frame.onload = () => {
    const currentUrl = getSameOriginUrl(frame.contentWindow);
    if (currentUrl) emit('loadstart', currentUrl);
    else emit('loaderror', url);
  };
  document.body.append(frame);
  return () => {
    if (!frame.isConnected) return;
    frame.remove();
    emit('exit');
  };
}

/** Nobody sees where a window is, until a page of the app itself opens there and tells it (assets/authstate.js). */
function watchBrowserTab(page: Window, emit: Emit): Omit<ExternalPage, 'events'> {
  const onReturn = (event: Event) => {
    if ((event as CustomEvent<Window>).detail === page) emit('loadstart', page.location.href);
  };
  addEventListener('velmoReturn', onReturn);
  const closedCheck = setInterval(() => {
    if (!page.closed) return;
    clearInterval(closedCheck);
    removeEventListener('velmoReturn', onReturn);
    emit('exit');
  }, CLOSED_CHECK_INTERVAL);
  return { focus: () => page.focus(), close: () => page.close() };
}

function getSameOriginUrl(page: Window | null): string {
  try {
    const url = page?.location.href ?? '';
    return url === 'about:blank' ? '' : url;
  } catch {
    return '';
  }
}
