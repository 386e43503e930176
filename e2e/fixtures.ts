import AxeBuilder from '@axe-core/playwright';
import { expect, test as base, type Page } from '@playwright/test';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Fault } from '../backoffice/api';
import type { Command, Control } from '../backoffice/control';
import type { AccountName } from '../backoffice/data/people';
import type { State } from '../backoffice/requests';
import texts from '../public/assets/i18n/en.json' with { type: 'json' };

/** Ways in which an operation can go wrong. */
const faults = {
  failed: { status: 500 },
  /** Status 204. */
  nothing: { status: 204 },
  /** Status 200 without a body. */
  empty: { body: '' },
  /** Status 200 with a page of the hotel's network. */
  hotel: { page: '<!doctype html><title>Welcome</title><p>Please accept our terms.</p>' },
  refused: { body: { isSuccess: false, errorMessage: 'refused' } },
  /** The place or time that was asked for is taken. */
  booked: { body: { isSuccess: false, requestNumber: '-1' } },
} satisfies Record<string, Partial<Fault>>;

interface Visit {
  /** Who is signed in; nobody when it is left out. */
  as?: AccountName;
  language?: 'ar' | 'en';
  /** Further values of the app's local storage. */
  storage?: Record<string, string>;
}

/** The worker's own back office, from behind. */
export class Office {
  constructor(readonly address: string) {}

  /** Opens a page of the app as somebody who has seen the tutorial. */
  async open(page: Page, path = '/home', { as, language = 'ar', storage }: Visit = {}) {
    await this.store(page, { lang: language, tutorial: '1', ...(as && (await this.token(as))), ...storage });
    await page.goto(`${this.address}/`);
    await page.waitForURL(/#\/home$/);
    if (path !== '/home') await turnTo(page, path);
  }

  /** Leaves a valid sign-in behind, which the app finds when it starts. */
  async signIn(page: Page, account: AccountName, lifetime?: number) {
    await this.store(page, await this.token(account, lifetime));
  }

  /** The next call of an operation goes wrong; with `every` all of them do. */
  async fault(operation: string, what: keyof typeof faults | Omit<Fault, 'operation'>, { every = false } = {}) {
    await this.do('fault', { operation, every, ...(typeof what === 'string' ? faults[what] : what) });
  }

  /** Holds back the next answer of an operation, until the function that comes back is called. */
  async hold(operation: string, what: Partial<Fault> = {}) {
    await this.fault(operation, { ...what, held: true });
    return () => this.do('release', { operation });
  }

  calls(operation?: string) {
    return this.do('calls', { operation });
  }

  code(address: string) {
    return this.do('code', { address });
  }

  /** Stores a request as if it had been sent, and gives its number. */
  request(client: string, given: Omit<Parameters<Control['request']>[0], 'client'> = {}) {
    return this.do('request', { client, ...given });
  }

  async move(number: string, state: State, comment?: string) {
    await this.do('move', { number, state, comment });
  }

  async do<C extends Command>(command: C, ...[given]: Parameters<Control[C]>): Promise<ReturnType<Control[C]>> {
    const answer = await fetch(`${this.address}/control/${command}`, {
      method: 'POST',
      body: JSON.stringify(given ?? {}),
    });
    if (!answer.ok) throw new Error(await answer.text());
    return (await answer.json()) as ReturnType<Control[C]>;
  }

  private async token(account: AccountName, lifetime?: number) {
    const { lifetime: seconds, ...token } = await this.do('signIn', { account, lifetime });
    const expirationDate = new Date(Date.now() + seconds * 1000);
    return { velmo_key: JSON.stringify({ ...token, expirationDate }) };
  }

  private async store(page: Page, values: Record<string, string>) {
    await page.goto(`${this.address}/portal/`);
    await page.evaluate(
      (entries) => entries.forEach(([key, value]) => localStorage.setItem(key, value)),
      Object.entries(values),
    );
  }
}

/** Runs in the page, and reports every key that stands in the place of a text. */
const reportKeys = (sections: string) => {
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
const takeTime = () =>
  window.addEventListener(
    'click',
    (event) =>
      window.name !== 'its own' &&
      Object.defineProperty(event, 'timeStamp', { value: window.name === 'haste' ? 0 : Infinity }),
    { capture: true },
  );

/** Runs in the page: Firefox takes a screen that is touched for one with a mouse. */
const pointWithFinger = () => {
  const ask = window.matchMedia.bind(window);
  window.matchMedia = (query) => ask(query === '(pointer: coarse)' ? 'all' : query);
};

/** Every worker has a back office of its own, which serves the production build and forgets everything before a test. */
export const test = base.extend<{ office: Office; elsewhere: Page }, { app: string; address: string }>({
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
    const wrong: string[] = [];
    page.on('console', (message) => {
      if (/Content Security Policy|^No text for|^ERROR TypeError(?!.* module)/.test(message.text()))
        wrong.push(message.text());
    });
    await page.addInitScript(reportKeys, Object.keys(texts).join('|'));
    await page.context().addInitScript(takeTime);
    if (browserName === 'firefox' && hasTouch) await page.context().addInitScript(pointWithFinger);
    await use(page);
    expect(wrong).toEqual([]);
  },
  /** The app on another device, for a colleague or the same person. */
  elsewhere: async ({ browser }, use) => {
    const context = await browser.newContext();
    await context.addInitScript(takeTime);
    await use(await context.newPage());
    await context.close();
  },
  office: [
    async ({ address }, use) => {
      const office = new Office(address);
      await office.do('reset');
      await use(office);
    },
    { auto: true },
  ],
});

/** Goes to an address of the running app, or a step back without one, and waits until the page there has come to rest. */
export async function turnTo(page: Page, address?: string) {
  await page.evaluate(async (address) => {
    const entered = new Promise((enter) =>
      document.addEventListener('ionViewDidEnter', enter, { capture: true, once: true }),
    );
    if (address) location.hash = address;
    else history.back();
    await entered;
  }, address);
  const shown = '.ion-page:not(.ion-page-hidden)';
  await expect(page.locator(`${shown} ~ ${shown}`)).toHaveCount(0);
}

/** Whatever opens takes the focus once it has come to rest. */
export const atRest = (page: Page) =>
  page.waitForFunction(() => document.getAnimations().every(({ playState }) => playState !== 'running'));

/** What keeps somebody from using a part of the page, whatever sense or tool he relies on. */
export const barriers = async (page: Page, where = 'body') => {
  await atRest(page);
  // the legacy mode opens no page of its own to sum up; it only leaves out frames from elsewhere, and the app has none
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().include(where).analyze();
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
};

/** A phone in California at half past two at night in the Emirates: there, and in UTC, it is still the day before. */
export const abroad = () => {
  test.use({ timezoneId: 'America/Los_Angeles' });
  test.beforeEach(({ page }) => page.clock.setFixedTime(new Date().setUTCHours(-2, 30)));
};

export { expect };
