import { Injectable } from '@angular/core';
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
    const emit: Emit = (type, address = '') => {
      events.next({ type, url: address });
      if (type === 'exit') events.complete();
    };
    if (!hidden && !Capacitor.isNativePlatform()) {
      const page = window.open(url, '_blank');
      if (page) return { events, ...watchBrowserTab(page, emit) };
      void leaveApp(url, confirmLeaveApp);
      events.complete();
      return { events, focus: () => undefined, close: () => undefined };
    }
    const close = Capacitor.isNativePlatform() ? openInAppBrowser(url, hidden, emit) : openHiddenIframe(url, emit);
    return { events, close, focus: () => undefined };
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

function openInAppBrowser(url: string, hidden: boolean, emit: Emit): () => void {
  const opened = import('@capgo/capacitor-inappbrowser').then(async (plugin) => {
    const { BackgroundColor, InAppBrowser, ToolBarType } = plugin;
    // every page hears the events of all; until this one has its name, they wait
    let resolveId!: (id: string) => void;
    const pageId = new Promise<string>((resolve) => (resolveId = resolve));
    const forwardEvent = async (event: { id?: string }, type: ExternalPageEvent['type'], address?: string) => {
      const id = await pageId;
      if ((event.id ?? id) !== id) return;
      if (type === 'exit') removeListeners();
      emit(type, address);
    };
    const removeListeners = () => listeners.forEach((listener) => listener.remove());
    const listeners = await Promise.all([
      InAppBrowser.addListener('urlChangeEvent', (event) => forwardEvent(event, 'loadstart', event.url)),
      InAppBrowser.addListener('customSchemeIntercepted', (event) => forwardEvent(event, 'loadstart', event.url)),
      InAppBrowser.addListener('pageLoadError', (event) => forwardEvent(event, 'loaderror')),
      InAppBrowser.addListener('closeEvent', (event) => forwardEvent(event, 'exit')),
    ]);
    const page = InAppBrowser.openWebView({
      url,
      hidden,
      toolbarType: ToolBarType.COMPACT,
      visibleTitle: false,
      title: '',
      // the last line of a page stands above the phone's own bar
      enabledSafeBottomMargin: true,
      backgroundColor: BackgroundColor.WHITE,
      // a file that a page offers opens in the phone's own viewer
      handleDownloads: true,
      // the way back leads through the page before it closes it
      activeNativeNavigationForWebview: true,
      // a page that nobody sees calls no other app, it tells whom it wanted to call
      preventDeeplink: hidden,
    });
    page.catch(removeListeners);
    const { id } = await page;
    resolveId(id);
    return () => InAppBrowser.close({ id });
  });
  opened.catch(() => {
    emit('loaderror', url);
    emit('exit');
  });
  return () =>
    void opened.then(
      (close) => close(),
      () => undefined,
    );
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
