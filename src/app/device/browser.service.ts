import { Injectable } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Observable, Subject } from 'rxjs';
import { giveWay, MayEnd } from './window-end';

export interface PageEvent {
  /** A page begins to load, a page could not be loaded, the browser is closed (by the user or by `close`). */
  type: 'loadstart' | 'loaderror' | 'exit';
  /** The address that begins to load. */
  url: string;
}

/** A page of somebody else's, open in the app. */
export interface OutsidePage {
  readonly events: Observable<PageEvent>;
  /** Brings it forward again; on the phone it never lies behind the app. */
  focus(): void;
  close(): void;
}

type Emit = (type: PageEvent['type'], url?: string) => void;

/** How often it is looked whether a window in the browser has been closed. */
const WINDOW_WATCH = 100;

@Injectable({ providedIn: 'root' })
export class BrowserService {
  /** Outside of the installed app a window opens in the tap itself, or not at all. */
  readonly needsTap = !Capacitor.isNativePlatform();

  /**
   * Opens an address in the in-app browser; a hidden one works without being seen. A browser that opens no window, as those of
   * chats, shows it in the place of the app, if that may end.
   */
  open(url: string, { hidden = false, mayEnd }: { hidden?: boolean; mayEnd?: MayEnd } = {}): OutsidePage {
    const events = new Subject<PageEvent>();
    const emit: Emit = (type, address = '') => {
      events.next({ type, url: address });
      if (type === 'exit') events.complete();
    };
    if (!hidden && !Capacitor.isNativePlatform()) {
      const page = window.open(url, '_blank');
      if (page) return { events, ...followWindow(page, emit) };
      void giveWay(url, mayEnd);
      events.complete();
      return { events, focus: () => undefined, close: () => undefined };
    }
    const close = Capacitor.isNativePlatform() ? openOnPhone(url, hidden, emit) : openFrame(url, emit);
    return { events, close, focus: () => undefined };
  }

  /**
   * Hands an address to the system, which opens it in its browser or in the app that it belongs to. Answers false where the
   * person would rather stay.
   */
  async openInSystem(url: string): Promise<boolean> {
    if (!Capacitor.isNativePlatform()) {
      const page = window.open(url, '_blank');
      if (!page) return giveWay(url);
      // what is open there has no hold on the app
      page.opener = null;
      return true;
    }
    const { AppLauncher } = await import('@capacitor/app-launcher');
    await AppLauncher.openUrl({ url });
    return true;
  }
}

function openOnPhone(url: string, hidden: boolean, emit: Emit): () => void {
  const opened = import('@capgo/capacitor-inappbrowser').then(async (plugin) => {
    const { BackgroundColor, InAppBrowser, ToolBarType } = plugin;
    // every page hears the events of all; until this one has its name, they wait
    let name!: (id: string) => void;
    const named = new Promise<string>((resolve) => (name = resolve));
    const tell = async (event: { id?: string }, type: PageEvent['type'], address?: string) => {
      const id = await named;
      if ((event.id ?? id) !== id) return;
      if (type === 'exit') forget();
      emit(type, address);
    };
    const forget = () => listeners.forEach((listener) => listener.remove());
    const listeners = await Promise.all([
      InAppBrowser.addListener('urlChangeEvent', (event) => tell(event, 'loadstart', event.url)),
      InAppBrowser.addListener('customSchemeIntercepted', (event) => tell(event, 'loadstart', event.url)),
      InAppBrowser.addListener('pageLoadError', (event) => tell(event, 'loaderror')),
      InAppBrowser.addListener('closeEvent', (event) => tell(event, 'exit')),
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
    page.catch(forget);
    const { id } = await page;
    name(id);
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
function openFrame(url: string, emit: Emit): () => void {
  const frame = document.createElement('iframe');
  frame.hidden = true;
  frame.src = url;
  frame.onload = () => {
    const address = addressOf(frame.contentWindow);
    if (address) emit('loadstart', address);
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
function followWindow(page: Window, emit: Emit): Omit<OutsidePage, 'events'> {
  const hear = (event: Event) => {
    if ((event as CustomEvent<Window>).detail === page) emit('loadstart', page.location.href);
  };
  addEventListener('velmoReturn', hear);
  const watch = setInterval(() => {
    if (!page.closed) return;
    clearInterval(watch);
    removeEventListener('velmoReturn', hear);
    emit('exit');
  }, WINDOW_WATCH);
  return { focus: () => page.focus(), close: () => page.close() };
}

function addressOf(page: Window | null): string {
  try {
    const address = page?.location.href ?? '';
    return address === 'about:blank' ? '' : address;
  } catch {
    return '';
  }
}
