import type { Page } from '@playwright/test';

/** The addresses that a browser goes through, until one shows a page or belongs to an app. */
async function followRedirects(url: string): Promise<string[]> {
  if (!url.startsWith('http')) return [url];
  const next = (await fetch(url, { redirect: 'manual' })).headers.get('location');
  return next ? [url, ...(await followRedirects(new URL(next, url).href))] : [url];
}

/**
 * Installs the app on a phone that has the national identity's own app, which approves or refuses at once. In-app
 * browser, other apps and deep links answer over the phone's bridge; the other plugins do what they do in a browser. A
 * forgetful system has ended this app until the other one comes back.
 */
export async function mockCapacitor(
  page: Page,
  result: 'success' | 'failure',
  { forgetful: isKilledInBackground = false } = {},
) {
  await page.exposeFunction('trail', followRedirects);
  const phone = { result, isKilledInBackground };
  await page.addInitScript(({ result, isKilledInBackground }) => {
    type Options = { url: string; id: string; eventName: string; preventDeeplink?: boolean };
    const listeners: [event: string, listener: (data: object) => void][] = [];
    const emit = (event: string, data: object) =>
      listeners.filter(([name]) => name === event).forEach(([, listener]) => listener(data));
    let pages = 0;
    let hasResponded = false;

    const methods: Record<string, (options: Options) => unknown> = {
      canOpenUrl: ({ url }) => ({ value: url === 'ae.uaepass.mainapp' }),
      openUrl({ url }) {
        // the identity's app answers whoever calls it first
        const link = new URL(url).searchParams.get(`${result}url`);
        if (isKilledInBackground) {
          sessionStorage.setItem('link', link!);
          location.replace('/');
        } else if (!hasResponded) setTimeout(() => emit('appUrlOpen', { url: link }));
        hasResponded = true;
        return { completed: true };
      },
      openWebView({ url, preventDeeplink }) {
        // one that was opened earlier, and is still closing
        emit('closeEvent', { id: String(pages) });
        const id = String(++pages);
        const { trail } = window as unknown as { trail: (url: string) => Promise<string[]> };
        const follow = (url: string) => {
          if (url.startsWith('http')) return emit('urlChangeEvent', { id, url });
          if (!preventDeeplink) methods['openUrl']({ url, id, eventName: '' });
          emit('customSchemeIntercepted', { id, url });
        };
        trail(url).then((addresses) => addresses.forEach(follow));
        return { id };
      },
      close: ({ id }) => emit('closeEvent', { id }),
      removeListener: () => undefined,
    };

    const createPluginHeader = (name: string, ...promises: string[]) => ({
      name,
      methods: [
        { name: 'addListener', rtype: 'callback' },
        ...['removeListener', ...promises].map((name) => ({ name, rtype: 'promise' })),
      ],
    });
    Object.assign(window, {
      androidBridge: {},
      CapacitorCustomPlatform: { name: 'android' },
      Capacitor: {
        PluginHeaders: [
          createPluginHeader('App'),
          createPluginHeader('AppLauncher', 'canOpenUrl', 'openUrl'),
          createPluginHeader('InAppBrowser', 'openWebView', 'close'),
        ],
        nativePromise: async (_plugin: string, method: string, options: Options) => methods[method](options),
        nativeCallback: async (
          _plugin: string,
          _method: string,
          { eventName }: Options,
          listener: (data: object) => void,
        ) => {
          // the link that has started the app waits for whoever listens first
          const url = eventName === 'appUrlOpen' && sessionStorage.getItem('link');
          if (url) setTimeout(() => listener({ url }));
          return String(listeners.push([eventName, listener]));
        },
      },
    });
  }, phone);
}
