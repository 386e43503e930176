import type { Page } from '@playwright/test';

/** Returns `url` and all URLs to which it redirects, in this order. The last one is a web page or a deep link. */
async function followRedirects(url: string): Promise<string[]> {
  const isDeepLink = !url.startsWith('http');
  if (isDeepLink) return [url];
  const response = await fetch(url, { redirect: 'manual' });
  const location = response.headers.get('location');
  if (!location) return [url];
  const nextUrl = new URL(location, url).href;
  return [url, ...(await followRedirects(nextUrl))];
}

interface PhoneOptions {
  /** Whether Android closes the Velmo app while the app of the identity provider is open. */
  isKilledInBackground?: boolean;
  /** The sign-out page of the identity provider responds only when this Promise resolves. */
  signOutResponse?: Promise<unknown>;
}

/**
 * Simulates an Android phone on which the app of the identity provider is installed. `result` is the result of a
 * sign-in with that app.
 */
export async function mockCapacitor(
  page: Page,
  result: 'success' | 'failure',
  { isKilledInBackground = false, signOutResponse }: PhoneOptions = {},
) {
  await page.exposeFunction('followRedirects', async (url: string) => {
    if (url.includes('/idshub/logout')) await signOutResponse;
    return followRedirects(url);
  });
  const phone = { result, isKilledInBackground };
  await page.addInitScript(({ result, isKilledInBackground }) => {
    type Options = { url: string; id: string; eventName: string; preventDeeplink?: boolean; hidden?: boolean };
    type Listener = (data: object) => void;
    type Bindings = { followRedirects: (url: string) => Promise<string[]> };
    const listeners: { eventName: string; listener: Listener }[] = [];
    /** The open web views by their ID. */
    const webViews = new Map<string, { url: string; hidden?: boolean }>();
    let webViewCount = 0;
    /** Identifies the latest sign-in to which the app of the identity provider has responded. */
    let latestSignIn = '';

    const emit = (eventName: string, data: object) => {
      const currentListeners = listeners.filter((registered) => registered.eventName === eventName);
      for (const { listener } of currentListeners) listener(data);
    };

    /** Restarts the app, which then receives the deep link of the identity provider. */
    const restartWithDeepLink = (deepLink: string) => {
      sessionStorage.setItem('deepLink', deepLink);
      location.replace('/');
    };

    /** The methods of the Capacitor plugins that the app calls. */
    const pluginMethods: Record<string, (options: Options) => unknown> = {
      canOpenUrl: ({ url }) => ({ value: url === 'ae.uaepass.mainapp' }),

      /** Opens the app of the identity provider. It responds once per sign-in, with a deep link that opens the Velmo app. */
      openUrl({ url }) {
        const deepLinkParameter = result === 'success' ? 'successurl' : 'failureurl';
        const deepLink = new URL(url).searchParams.get(deepLinkParameter)!;
        // The path contains the OAuth state.
        const signIn = new URL(url).pathname;
        const hasResponded = signIn === latestSignIn;
        latestSignIn = signIn;
        if (isKilledInBackground) restartWithDeepLink(deepLink);
        else if (!hasResponded) setTimeout(() => emit('appUrlOpen', { url: deepLink }));
        return { completed: true };
      },

      /** Opens a web view and emits an event for each URL that it visits. */
      openWebView({ url, preventDeeplink, hidden }) {
        webViewCount++;
        const id = String(webViewCount);
        webViews.set(id, { url, hidden });
        const visitUrl = (url: string) => {
          const isDeepLink = !url.startsWith('http');
          if (!isDeepLink) {
            emit('urlChangeEvent', { id, url });
            return;
          }
          // The phone also opens the deep link, unless the app sets `preventDeeplink`.
          if (!preventDeeplink) pluginMethods['openUrl']({ url, id, eventName: '' });
          emit('customSchemeIntercepted', { id, url });
        };
        const { followRedirects } = window as unknown as Bindings;
        followRedirects(url).then((urls) => urls.forEach(visitUrl));
        return { id };
      },

      /** Without an ID, the plugin closes the visible web view. */
      close({ id }) {
        const visibleId = [...webViews.keys()].findLast((key) => !webViews.get(key)!.hidden);
        const closedId = id ?? visibleId ?? [...webViews.keys()].at(-1);
        webViews.delete(closedId);
        emit('closeEvent', { id: closedId });
      },
      removeListener: () => undefined,
    };

    const addListener = (eventName: string, listener: Listener) => {
      const storedDeepLink = sessionStorage.getItem('deepLink');
      const isStartedByDeepLink = eventName === 'appUrlOpen' && storedDeepLink;
      if (isStartedByDeepLink) setTimeout(() => listener({ url: storedDeepLink }));
      listeners.push({ eventName, listener });
      return String(listeners.length);
    };

    const createPluginHeader = (name: string, ...methodNames: string[]) => ({
      name,
      methods: [
        { name: 'addListener', rtype: 'callback' },
        ...['removeListener', ...methodNames].map((name) => ({ name, rtype: 'promise' })),
      ],
    });
    Object.assign(window, {
      getOpenWebsites: () => [...webViews.values()].map(({ url }) => url),
      androidBridge: {},
      CapacitorCustomPlatform: { name: 'android' },
      Capacitor: {
        PluginHeaders: [
          createPluginHeader('App'),
          createPluginHeader('AppLauncher', 'canOpenUrl', 'openUrl'),
          createPluginHeader('InAppBrowser', 'openWebView', 'close'),
        ],
        nativePromise: async (_plugin: string, method: string, options: Options) => pluginMethods[method](options),
        nativeCallback: async (_plugin: string, _method: string, { eventName }: Options, listener: Listener) =>
          addListener(eventName, listener),
      },
    });
  }, phone);
}

/** Returns the URLs of the websites that are open in the in-app browser, visible or hidden. */
export const getOpenWebsites = (page: Page) =>
  page.evaluate(() => (window as unknown as { getOpenWebsites: () => string[] }).getOpenWebsites());
