import AxeBuilder from '@axe-core/playwright';
import { expect, test as base, type Page } from '@playwright/test';
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import type { SimulatedFault } from '../backoffice/api';
import type { Command, Control } from '../backoffice/control';
import type { AccountName } from '../backoffice/data/accounts';
import type { RequestState } from '../backoffice/requests';
import texts from '../public/assets/i18n/en.json' with { type: 'json' };

/** Milliseconds after which the local back office responds, because errors can hide behind instant responses. */
const RESPONSE_TIME = 150;

/** Mock responses of the API, which tests can use by name. */
const mockedResponses = {
  serverError: { status: 500 },
  noContent: { status: 204 },
  /** Successful response without a body. */
  emptyBody: { body: '' },
  /** Successful response with the login page of a hotel Wi-Fi instead of JSON. */
  captivePortal: { page: '<!doctype html><title>Welcome</title><p>Please accept our terms.</p>' },
  rejected: { body: { isSuccess: false, errorMessage: 'refused' } },
  /** Response if the mosque is already booked at the requested time. */
  alreadyBooked: { body: { isSuccess: false, requestNumber: '-1' } },
} satisfies Record<string, Partial<SimulatedFault>>;

interface OpenAppOptions {
  /** The account that is signed in. Without it, the user is a visitor. */
  as?: AccountName;
  language?: 'ar' | 'en';
  /** Entries to add to the local storage before the app starts. */
  storage?: Record<string, string>;
}

/** The applicant, the state and the values of a request that a test stores in the back office. */
type StoredRequest = Omit<Parameters<Control['request']>[0], 'client'>;

/** Controls the local back office of a test: its data, its API responses and the sessions of its users. */
export class BackOffice {
  constructor(readonly url: string) {}

  /** Starts the app with stored settings and an optional session, then opens the page at `path`. Skips the tutorial. */
  async openApp(page: Page, path = '/home', { as, language = 'ar', storage }: OpenAppOptions = {}) {
    const session = as ? await this.createSession(as) : {};
    await this.setLocalStorage(page, { lang: language, tutorial: '1', ...session, ...storage });
    await page.goto(`${this.url}/`);
    await page.waitForURL(/#\/home$/);
    if (path !== '/home') await navigate(page, path);
  }

  /** Stores a session in the browser. The app restores it at the next start. */
  async storeSession(page: Page, account: AccountName, lifetimeInSeconds?: number) {
    await this.setLocalStorage(page, await this.createSession(account, lifetimeInSeconds));
  }

  /** Replaces the next response of an API operation. With `every`, replaces all its responses. */
  async mockResponse(
    apiOperation: string,
    response: keyof typeof mockedResponses | Omit<SimulatedFault, 'operation'>,
    { every = false } = {},
  ) {
    const mockedResponse = typeof response === 'string' ? mockedResponses[response] : response;
    await this.runCommand('fault', { operation: apiOperation, every, ...mockedResponse });
  }

  /** Lets the session expire at the next call of an API operation. The app then also checks the call that loads the account. */
  async expireSessionAtCall(apiOperation: string) {
    for (const operation of [apiOperation, 'AuthClient.getAccountOrContactInfo'])
      await this.mockResponse(operation, { status: 401 });
  }

  /** Delays the next response of an API operation. Returns a function that sends the response. */
  async delayResponse(apiOperation: string, response: Partial<SimulatedFault> = {}) {
    await this.mockResponse(apiOperation, { ...response, held: true });
    return () => this.runCommand('release', { operation: apiOperation });
  }

  /**
   * Returns the API calls that the back office has received since the start of the test. With `apiOperation`, only
   * those of this operation.
   */
  getCalls(apiOperation?: string) {
    return this.runCommand('calls', { operation: apiOperation });
  }

  /** Returns the last one-time code that was sent to an email address or phone number. */
  getOneTimeCode(emailOrPhoneNumber: string) {
    return this.runCommand('code', { address: emailOrPhoneNumber });
  }

  /** Stores a request as if a user had submitted it. Returns the request number. */
  createRequest(apiClient: string, storedRequest: StoredRequest = {}) {
    return this.runCommand('request', { client: apiClient, ...storedRequest });
  }

  /** Changes the state of a request, with an optional comment for the applicant. */
  async setRequestState(requestNumber: string, state: RequestState, comment?: string) {
    await this.runCommand('move', { number: requestNumber, state, comment });
  }

  /** Runs a command that only tests can use, for example to set the clock of the back office. */
  async runCommand<C extends Command>(command: C, ...options: Parameters<Control[C]>): Promise<ReturnType<Control[C]>> {
    const commandOptions = options[0] ?? {};
    const response = await fetch(`${this.url}/control/${command}`, {
      method: 'POST',
      body: JSON.stringify(commandOptions),
    });
    if (!response.ok) throw new Error(await response.text());
    return (await response.json()) as ReturnType<Control[C]>;
  }

  /** Signs a user in and returns their session in the format of the app's local storage. */
  private async createSession(account: AccountName, lifetimeInSeconds?: number) {
    const { lifetime, ...token } = await this.runCommand('signIn', { account, lifetime: lifetimeInSeconds });
    const expirationDate = new Date(Date.now() + lifetime * 1000);
    return { velmo_key: JSON.stringify({ ...token, expirationDate }) };
  }

  /** Adds entries to the local storage without starting the app. */
  private async setLocalStorage(page: Page, entries: Record<string, string>) {
    await page.goto(`${this.url}/portal/`);
    await page.evaluate((entries) => {
      for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value);
    }, entries);
  }
}

/** Logs an error in the browser console if the page shows a translation key instead of a text. */
const reportMissingTranslations = (sections: string) => {
  const translationKey = new RegExp(`(^|\\s)(${sections})\\.[a-z][\\w-]*\\.\\w`);
  const getChangedTexts = ({ type, target, attributeName, addedNodes }: MutationRecord) => {
    if (type === 'attributes') return [(target as Element).getAttribute(attributeName!)];
    if (type === 'characterData') return [target.textContent];
    if (target === document.head) return [];
    return [...addedNodes].map(({ textContent }) => textContent);
  };
  const observer = new MutationObserver((changes) => {
    for (const text of changes.flatMap(getChangedTexts)) {
      if (text && translationKey.test(text)) console.error(`No text for ${text}`);
    }
  });
  observer.observe(document, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: ['aria-label', 'placeholder'],
  });
};

/** Simulates a touch screen in Firefox, because its media query reports a mouse. */
const emulateTouchPointer = () => {
  const matchMedia = window.matchMedia.bind(window);
  window.matchMedia = (query) => matchMedia(query === '(pointer: coarse)' ? 'all' : query);
};

/** Makes `getByRole()` ignore inert elements, such as the previous page during a page transition. */
function ignoreInertElements(page: Page) {
  const getByRole = page.getByRole.bind(page);
  page.getByRole = (role, options) => getByRole(role, options).and(page.locator(':not([inert] *)'));
}

/** Collects the serious errors that the app logs to the console. Returns the list, which grows during the test. */
function collectConsoleErrors(page: Page) {
  const securityViolation = /Content Security Policy/;
  const missingTranslation = /^No text for/;
  // Matches a TypeError in the console, unless the browser could not load a JavaScript module.
  const templateError = /^ERROR TypeError(?!.* module)/;
  const errors: string[] = [];
  page.on('console', (message) => {
    const text = message.text();
    const isSerious = [securityViolation, missingTranslation, templateError].some((pattern) => pattern.test(text));
    if (isSerious) errors.push(text);
  });
  return errors;
}

/** Playwright's `test` with a local back office, which serves the built app and is reset before each test. */
export const test = base.extend<{ backOffice: BackOffice; otherDevice: Page }, { app: string; address: string }>({
  app: ['dist/app', { scope: 'worker', option: true }],
  address: [
    async ({ app }, use) => {
      const options = ['--port', '0', '--app', app, '--delay', String(RESPONSE_TIME)];
      const server = spawn(process.execPath, ['--import', 'tsx', 'backoffice/main.ts', ...options], {
        stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
      });
      const [address] = (await once(server, 'message')) as [string];
      await use(address);
      server.kill();
    },
    // On a busy machine, the server can need more time to start than a test may take.
    { scope: 'worker', timeout: 300_000 },
  ],
  baseURL: ({ address }, use) => use(address),
  /** The browser page in which the test runs the app. The test fails if the app logs a serious error to the console. */
  page: async ({ page, browserName, hasTouch }, use) => {
    ignoreInertElements(page);
    const consoleErrors = collectConsoleErrors(page);
    await page.addInitScript(reportMissingTranslations, Object.keys(texts).join('|'));
    if (browserName === 'firefox' && hasTouch) await page.context().addInitScript(emulateTouchPointer);
    await use(page);
    expect(consoleErrors).toEqual([]);
  },
  /** A browser page on a second device, which has its own local storage. */
  otherDevice: async ({ browser }, use) => {
    const context = await browser.newContext();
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

/** Runs an action that opens another page. Resolves when the page transition has ended. */
export async function waitForPageTransition(page: Page, action: () => Promise<unknown>) {
  await page.evaluate(() => {
    const pageEntered = new Promise<void>((resolve) => {
      const onViewDidEnter = ({ target }: Event) => {
        // The page of a tab enters while the page with the tab bar, which contains it, can still be hidden.
        const isVisible = (target as Element).checkVisibility();
        if (isVisible) resolve();
      };
      document.addEventListener('ionViewDidEnter', onViewDidEnter, { capture: true });
    });
    Object.assign(window, { pageEntered });
  });
  await action();
  await page.evaluate(() => (window as unknown as { pageEntered: Promise<void> }).pageEntered);
  // Matches the visible page and, during a page transition, also the previous page.
  const visiblePage = '.ion-page:not(.ion-page-hidden)';
  const secondVisiblePage = page.locator(`${visiblePage} ~ ${visiblePage}`);
  await expect(secondVisiblePage).toHaveCount(0);
}

/** Opens `path` in the running app. Without `path`, navigates back. Resolves when the page transition has ended. */
export async function navigate(page: Page, path?: string) {
  const changeUrl = (path?: string) => {
    if (path) location.hash = path;
    else history.back();
  };
  await waitForPageTransition(page, () => page.evaluate(changeUrl, path));
}

/**
 * Opens another page with a link, by default the search page, and navigates back. The app keeps the state of a page
 * only if the user leaves it with a link. `navigate` changes the URL, after which Ionic creates the page again.
 */
export async function leaveAndReturn(page: Page, link = page.getByRole('link', { name: /^(search|بَحث)$/ })) {
  await waitForPageTransition(page, () => link.click());
  await navigate(page);
}

/** Resolves when no animation is running. Dialogs and menus get the focus only then. */
export const waitForAnimations = (page: Page) =>
  page.waitForFunction(() => document.getAnimations().every(({ playState }) => playState !== 'running'));

/** Returns the accessibility violations that axe finds, each with its rule and the HTML of the element. */
export const getAccessibilityViolations = async (page: Page, selector = 'body') => {
  await waitForAnimations(page);
  // The legacy mode of axe opens no additional browser page. It does not check iframes of other origins, but the app
  // has none.
  const { violations } = await new AxeBuilder({ page }).setLegacyMode().include(selector).analyze();
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${id}: ${html}`));
};

/**
 * Runs the tests of a file in the time zone of California, where the date is one day behind the date in the Emirates.
 */
export const useForeignTimeZone = () => {
  test.use({ timezoneId: 'America/Los_Angeles' });
  test.beforeEach(({ page }) => page.clock.setFixedTime(new Date().setUTCHours(-2, 30)));
};

export { expect };
