import AxeBuilder from '@axe-core/playwright';
import { expect, test as base, type Page } from '@playwright/test';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Fault } from '../backoffice/api';
import type { Command, Control } from '../backoffice/control';
import type { AccountName } from '../backoffice/data/accounts';
import type { State } from '../backoffice/requests';
import texts from '../public/assets/i18n/en.json' with { type: 'json' };

/** Ways in which an operation can go wrong. */
const faults = {
  serverError: { status: 500 },
  /** Status 204. */
  noContent: { status: 204 },
  /** Status 200 without a body. */
  emptyBody: { body: '' },
  /** Status 200 with a page of the hotel's network. */
  captivePortal: { page: '<!doctype html><title>Welcome</title><p>Please accept our terms.</p>' },
  rejected: { body: { isSuccess: false, errorMessage: 'refused' } },
  /** The place or time that was asked for is taken. */
  alreadyBooked: { body: { isSuccess: false, requestNumber: '-1' } },
} satisfies Record<string, Partial<Fault>>;

interface OpenAppOptions {
  /** Who is signed in; nobody when it is left out. */
  as?: AccountName;
  language?: 'ar' | 'en';
  /** Further values of the app's local storage. */
  storage?: Record<string, string>;
}

/** The worker's own back office, from behind. */
export class BackOffice {
  constructor(readonly url: string) {}

  /** Opens a page of the app as somebody who has seen the tutorial. */
  async openApp(page: Page, path = '/home', { as, language = 'ar', storage }: OpenAppOptions = {}) {
    await this.setLocalStorage(page, {
      lang: language,
      tutorial: '1',
      ...(as && (await this.createSession(as))),
      ...storage,
    });
    await page.goto(`${this.url}/`);
    await page.waitForURL(/#\/home$/);
    if (path !== '/home') await navigate(page, path);
  }

  /** Leaves a valid sign-in behind, which the app finds when it starts. */
  async storeSession(page: Page, account: AccountName, lifetime?: number) {
    await this.setLocalStorage(page, await this.createSession(account, lifetime));
  }

  /** The next call of an operation goes wrong; with `every` all of them do. */
  async mockResponse(operation: string, what: keyof typeof faults | Omit<Fault, 'operation'>, { every = false } = {}) {
    await this.runCommand('fault', { operation, every, ...(typeof what === 'string' ? faults[what] : what) });
  }

  /** Holds back the next answer of an operation, until the function that comes back is called. */
  async delayResponse(operation: string, what: Partial<Fault> = {}) {
    await this.mockResponse(operation, { ...what, held: true });
    return () => this.runCommand('release', { operation });
  }

  getCalls(operation?: string) {
    return this.runCommand('calls', { operation });
  }

  getOneTimeCode(address: string) {
    return this.runCommand('code', { address });
  }

  /** Stores a request as if it had been sent, and gives its number. */
  createRequest(client: string, given: Omit<Parameters<Control['request']>[0], 'client'> = {}) {
    return this.runCommand('request', { client, ...given });
  }

  async setRequestState(number: string, state: State, comment?: string) {
    await this.runCommand('move', { number, state, comment });
  }

  async runCommand<C extends Command>(command: C, ...[given]: Parameters<Control[C]>): Promise<ReturnType<Control[C]>> {
    const answer = await fetch(`${this.url}/control/${command}`, {
      method: 'POST',
      body: JSON.stringify(given ?? {}),
    });
    if (!answer.ok) throw new Error(await answer.text());
    return (await answer.json()) as ReturnType<Control[C]>;
  }

  private async createSession(account: AccountName, lifetime?: number) {
    const { lifetime: seconds, ...token } = await this.runCommand('signIn', { account, lifetime });
    const expirationDate = new Date(Date.now() + seconds * 1000);
    return { velmo_key: JSON.stringify({ ...token, expirationDate }) };
  }

  private async setLocalStorage(page: Page, values: Record<string, string>) {
    await page.goto(`${this.url}/portal/`);
    await page.evaluate(
      (entries) => entries.forEach(([key, value]) => localStorage.setItem(key, value)),
      Object.entries(values),
    );
  }
}

/** Runs in the page, and reports every key that stands in the place of a text. */
const reportMissingTexts = (sections: string) => {
  const key = new RegExp(`(^|\\s)(${sections})\\.[a-z][\\w-]*\\.\\w`);
  const textsIn = ({ type, target, attributeName, addedNodes }: MutationRecord) => {
    if (type === 'attributes') return [(target as Element).getAttribute(attributeName!)];
    const nodes = type === 'characterData' ? [target] : target === document.head ? [] : [...addedNodes];
    return nodes.map(({ textContent }) => textContent);
  };
  new MutationObserver((changes) => {
    for (const text of changes.flatMap(textsIn)) if (text && key.test(text)) console.error(`No text for ${text}`);
  }).observe(document, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['aria-label', 'placeholder'],
  });
};

/**
 * Runs in the page: a test presses like somebody who has looked first, however quick it is, unless its pace counts: it
 * may be in haste, or take the time that it takes.
 */
const bypassDoubleTapGuard = () =>
  window.addEventListener(
    'click',
    (event) =>
      window.name !== 'its own' &&
      Object.defineProperty(event, 'timeStamp', { value: window.name === 'haste' ? 0 : Infinity }),
    { capture: true },
  );

/** Runs in the page: Firefox takes a screen that is touched for one with a mouse. */
const emulateTouchPointer = () => {
  const ask = window.matchMedia.bind(window);
  window.matchMedia = (query) => ask(query === '(pointer: coarse)' ? 'all' : query);
};

/** Every worker has a back office of its own, which serves the production build and forgets everything before a test. */
export const test = base.extend<{ backOffice: BackOffice; otherDevice: Page }, { app: string; address: string }>({
  app: ['dist/app', { scope: 'worker', option: true }],
  address: [
    async ({ app }, use) => {
      const server = spawn(process.execPath, ['--import', 'tsx', 'backoffice/main.ts', '--port', '0', '--app', app], {
        stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
      });
      const [address] = (await once(server, 'message')) as [string];
      await use(address);
      server.kill();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ address }, use) => use(address),
  /**
   * Whatever the app does, it draws to its end, keeps to its content security policy and has a text for what it says.
   * Nobody finds a thing on a page that is leaving.
   */
  page: async ({ page, browserName, hasTouch }, use) => {
    const find = page.getByRole.bind(page);
    page.getByRole = (role, options) => find(role, options).and(page.locator(':not([inert] *)'));
    const consoleErrors: string[] = [];
    page.on('console', (message) => {
      if (/Content Security Policy|^No text for|^ERROR TypeError(?!.* module)/.test(message.text()))
        consoleErrors.push(message.text());
    });
    await page.addInitScript(reportMissingTexts, Object.keys(texts).join('|'));
    await page.context().addInitScript(bypassDoubleTapGuard);
    if (browserName === 'firefox' && hasTouch) await page.context().addInitScript(emulateTouchPointer);
    await use(page);
    expect(consoleErrors).toEqual([]);
  },
  /** The app on another device, for a colleague or the same person. */
  otherDevice: async ({ browser }, use) => {
    const context = await browser.newContext();
    await context.addInitScript(bypassDoubleTapGuard);
    await use(await context.newPage());
    await context.close();
  },
  backOffice: [
    async ({ address }, use) => {
      const backOffice = new BackOffice(address);
      await backOffice.runCommand('reset');
      await use(backOffice);
    },
    { auto: true },
  ],
});

/** Goes to an address of the running app, or a step back without one, and waits until the page there has come to rest. */
export async function navigate(page: Page, address?: string) {
  await page.evaluate(async (address) => {
    const pageEntered = new Promise((enter) =>
      document.addEventListener('ionViewDidEnter', enter, { capture: true, once: true }),
    );
    if (address) location.hash = address;
    else history.back();
    await pageEntered;
  }, address);
  const visiblePage = '.ion-page:not(.ion-page-hidden)';
  await expect(page.locator(`${visiblePage} ~ ${visiblePage}`)).toHaveCount(0);
}

/** Whatever opens takes the focus once it has come to rest. */
export const waitForAnimations = (page: Page) =>
  page.waitForFunction(() => document.getAnimations().every(({ playState }) => playState !== 'running'));

/** What keeps somebody from using a part of the page, whatever sense or tool he relies on. */
export const getAccessibilityViolations = async (page: Page, where = 'body') => {
  await waitForAnimations(page);
  // the legacy mode opens no page of its own to sum up; it only leaves out frames from elsewhere, and the app has none
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().include(where).analyze();
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
};

/** A phone in California at half past two at night in the Emirates: there, and in UTC, it is still the day before. */
export const useForeignTimeZone = () => {
  test.use({ timezoneId: 'America/Los_Angeles' });
  test.beforeEach(({ page }) => page.clock.setFixedTime(new Date().setUTCHours(-2, 30)));
};

export { expect };
