import type { IncomingHttpHeaders as Headers } from 'node:http';
import type { Control } from './control';
import { accountStatus, demoPassword, type Account } from './data/accounts';
import { statusCodes, type StoredRequest } from './requests';
import type { HttpReply } from './api';
import type { BackOffice } from './back-office';
import type { IdentityProfile } from './identity-provider';

const escapeHtml = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`);

const createPage = (title: string, content: string, language = 'ar', dark = false): HttpReply => ({
  status: 200,
  type: 'text/html; charset=utf-8',
  content: `<!doctype html>
<html lang="${language === 'en' ? 'en' : 'ar'}" dir="${language === 'en' ? 'ltr' : 'rtl'}">
<meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><title>${escapeHtml(title)}</title>
<style>
  html { color-scheme: ${dark ? 'dark' : 'light'}; background: light-dark(#f4f7f7, #10191c) }
  body { font: 16px/1.5 system-ui, sans-serif; margin: 0 auto; padding: 24px 16px; max-width: 60rem }
  h1 { font-size: 20px } h2 { font-size: 17px; margin-top: 32px }
  a, button { color: light-dark(#175a63, #a9c8cb) }
  button, .choice { box-sizing: border-box; font: inherit; min-height: 48px; padding: 11px 16px; border: 1px solid; border-radius: 12px; background: light-dark(#fff, #1b282c); cursor: pointer }
  .choice { display: block; margin: 8px 0; text-decoration: none }
  input, select { font: inherit; padding: 8px; border: 1px solid #7b8f93; border-radius: 8px }
  table { border-collapse: collapse; width: 100% } td, th { text-align: start; padding: 6px 8px; border-bottom: 1px solid #c9d6d8 }
  td:first-child { white-space: nowrap }
</style>
<h1>${escapeHtml(title)}</h1>
${content}
</html>`,
});

const redirect = (location: string): HttpReply => ({ status: 302, headers: { Location: location } });

/** Redirects to a URL with additional query parameters. Omits empty parameters. */
function redirectBack(address: string, parameters: Record<string, string>) {
  const url = new URL(address);
  for (const [name, value] of Object.entries(parameters)) if (value) url.searchParams.set(name, value);
  return redirect(url.href);
}

/**
 * Whether the national digital identity may redirect to a URL. It allows only pages of the web app, the portal and the
 * phone app.
 */
const isAllowedReturnUrl = (address: string) =>
  /^(http:\/\/(localhost|127\.0\.0\.1):\d+\/(authstate\.html|portal\/(authstate)?|API)|velmo:\/\/com\.velmo\.apps\/)$/.test(
    address,
  );

/** Whether a URL has the host of the app. Mocks of external websites use the host 127.0.0.1. */
const isAppOrigin = (url: URL) => url.hostname === 'localhost';
const redirectToOtherOrigin = (url: URL) => redirect(url.href.replace('localhost', '127.0.0.1'));

/**
 * Returns the ID of the user who is still signed in to the national digital identity. The session cookie contains it.
 */
const getSignedInId = ({ cookie }: Headers) => /\bidentity=([\w-]+)/.exec(cookie ?? '')?.[1];
const withSessionCookie = (httpReply: HttpReply, uuid: string, more = ''): HttpReply => ({
  ...httpReply,
  headers: {
    ...httpReply.headers,
    'Set-Cookie': `identity=${uuid}; Path=/identity-provider; HttpOnly; SameSite=Lax${more}`,
  },
});

/**
 * Mocks the sign-in page of the national digital identity, which redirects to the app with a sign-in code or an error.
 */
function authorize({ backOffice }: Control, url: URL, headers: Headers): HttpReply {
  const query = url.searchParams;
  const returnUrl = query.get('redirect_uri') ?? '';
  if (!isAllowedReturnUrl(returnUrl)) return { status: 400 };
  // On a phone, the user signs in with the app of the national digital identity, which then opens this page again.
  const isFirstVisit = !query.get('resumed');
  const isOnPhone = !!query.get('acr_values')?.endsWith('mobileondevice');
  if (isFirstVisit && isOnPhone) return redirectToIdentityApp(url);
  if (isFirstVisit && isAppOrigin(url)) return redirectToOtherOrigin(url);

  const { identityProvider } = backOffice;
  const state = query.get('state') ?? '';
  const personId = getSignInResult(url, headers, identityProvider.profiles);
  if (personId === 'failure') return redirectBack(returnUrl, { error: 'access_denied', state });
  const profile = identityProvider.profiles.find(({ uuid }) => uuid === personId);
  if (!profile) return createPersonSelectionPage(backOffice, url);
  const code = identityProvider.createSignInCodeOrToken(profile);
  return withSessionCookie(redirectBack(returnUrl, { code, state }), profile.uuid);
}

/**
 * Opens the phone app of the national digital identity. After the sign-in, that app opens the mock page again with the
 * query parameter resumed=success or resumed=failure.
 */
function redirectToIdentityApp(url: URL): HttpReply {
  const resultUrls = new URLSearchParams({
    successurl: `${url.href}&resumed=success`,
    failureurl: `${url.href}&resumed=failure`,
  });
  return redirect(`uaepass://digitalid-users-ids/${url.searchParams.get('state')}?${resultUrls}`);
}

/**
 * Returns the ID of the person who signs in, or "failure" if they refuse. Returns undefined if the page must ask who
 * signs in.
 */
function getSignInResult({ searchParams }: URL, headers: Headers, profiles: IdentityProfile[]): string | undefined {
  const resultOfIdentityApp = searchParams.get('resumed');
  if (resultOfIdentityApp === 'success') return profiles[0].uuid;
  const selectedPerson = resultOfIdentityApp ?? searchParams.get('person');
  if (selectedPerson !== null) return selectedPerson;
  const mustSignInAgain = searchParams.get('prompt') === 'login';
  return mustSignInAgain ? undefined : getSignedInId(headers);
}

function createPersonSelectionPage(backOffice: BackOffice, url: URL): HttpReply {
  const createLink = (person: string, label: string) => {
    const query = new URLSearchParams([...url.searchParams, ['person', person]]);
    return `<a class="choice" href="${escapeHtml(`${url.pathname}?${query}`)}">${label}</a>`;
  };
  const links = backOffice.identityProvider.profiles.map(({ uuid, fullnameAR, fullnameEN }) => {
    const hasAccount = backOffice.accounts.some((account) => account.uuid === uuid);
    const name = `${escapeHtml(fullnameAR)} · ${escapeHtml(fullnameEN)}`;
    return createLink(uuid, hasAccount ? name : `${name} (لا حساب له · no account)`);
  });
  return createPage(
    'الهوية الرقمية · Digital identity',
    `<p>اختر من يسجل الدخول. Choose who signs in.</p>${links.join('')}${createLink('failure', 'رفض · Refuse')}`,
  );
}

/**
 * Mocks the sign-out page of the national digital identity, which deletes the session cookie and redirects to the app.
 */
function signOut(_: Control, url: URL, headers: Headers): HttpReply {
  const returnUrl = url.searchParams.get('redirect_uri') ?? '';
  if (!isAllowedReturnUrl(returnUrl)) return { status: 400 };
  // In an iframe, the Content Security Policy of the app blocks a redirect to another origin.
  const isInIframe = headers['sec-fetch-dest'] === 'iframe';
  if (isAppOrigin(url) && !isInIframe) return redirectToOtherOrigin(url);
  return withSessionCookie(redirect(returnUrl), '', '; Max-Age=0');
}

/** Mocks the customer survey, which opens after the user has submitted a request. */
function getSurveyPage({ searchParams }: URL): HttpReply {
  const language = searchParams.get('lang') === 'en' ? 'en' : 'ar';
  const isDark = searchParams.get('themecolor') === 'black';
  const title = { ar: 'كيف كانت تجربتك؟', en: 'How was your experience?' }[language];
  const thanks = { ar: 'شكراً لإجابتك.', en: 'Thank you for your answer.' }[language];
  const isAnswered = searchParams.has('answer');
  if (isAnswered) return createPage(title, `<p role="status">${thanks}</p>`, language, isDark);

  const answers = { ar: ['سعيد', 'محايد', 'غير راضٍ'], en: ['Happy', 'Neutral', 'Unhappy'] }[language];
  const links = answers.map((answer) => {
    const query = new URLSearchParams([...searchParams, ['answer', answer]]);
    return `<a class="choice" href="?${escapeHtml(query)}">${answer}</a>`;
  });
  const request = [searchParams.get('serviceCode'), searchParams.get('transactionId')].filter(Boolean).join(' · ');
  return createPage(title, `<p><bdi>${escapeHtml(request)}</bdi></p>${links.join('')}`, language, isDark);
}

/** Activates an account when the user opens the activation link from the registration e-mail. */
function activateAccount({ backOffice }: Control, url: URL): HttpReply {
  const email = url.searchParams.get('email') ?? '';
  const account = backOffice.findAccountByEmail(email);
  const isCodeValid = backOffice.oneTimeCodes.checkCode(email, url.searchParams.get('code')) === 'right';
  if (!account || !isCodeValid) return createPage('الرابط غير صالح · The link is not valid', '');
  if (account.status === accountStatus.unconfirmed) account.status = accountStatus.active;
  return createPage('تم تأكيد البريد الإلكتروني · E-mail address confirmed', `<p>${escapeHtml(email)}</p>`);
}

const getResetPasswordPage = (url: URL): HttpReply =>
  createPage(
    'كلمة مرور جديدة · New password',
    `<form method="post" action="/control/resetPassword">
      ${['email', 'token'].map((name) => `<input type="hidden" name="${name}" value="${escapeHtml(url.searchParams.get(name))}">`).join('')}
      <input type="password" name="password" required minlength="8" aria-label="كلمة المرور · Password"> <button>حفظ · Save</button></form>`,
  );

/** Creates a page for developers that lists all accounts with their one-time codes, and the latest requests. */
function getControlPage({ backOffice }: Control): HttpReply {
  const accountRows = backOffice.accounts.map((account) => createAccountRow(backOffice, account)).join('');
  const requests = backOffice.requestStore.all.filter(({ owner, mainRequest }) => owner ?? mainRequest);
  const requestRows = requests.slice(0, 100).map(createRequestRow).join('');
  const isPublished = backOffice.isRamadanPublished;
  return createPage(
    'Velmo back office',
    `<p>Every demo account has the password <b>${escapeHtml(demoPassword)}</b>.</p>
    <h2>Accounts</h2><table><tr><th>E-mail<th>State<th>Last code${accountRows}</table>
    <h2>Requests</h2><table><tr><th>Number<th>Service<th>Applicant<th>State${requestRows}</table>
    <h2>Ramadan companion: ${isPublished ? 'published' : 'not published'}</h2>
    <form method="post" action="/control/ramadan"><button name="publish" value="${!isPublished}">${isPublished ? 'Take back' : 'Publish'}</button></form>`,
    'en',
  );
}

function createAccountRow({ oneTimeCodes }: BackOffice, { email, status }: Account): string {
  const statusName = ['active', 'not confirmed', 'not approved'][status];
  return `<tr><td>${escapeHtml(email)}<td>${statusName}<td>${escapeHtml(oneTimeCodes.getLatestCode(email)?.code)}`;
}

/** Creates a table row for a request. It contains a form with which developers change the state of the request. */
function createRequestRow({ number, service, owner, state, comment }: StoredRequest): string {
  const states = [...Object.keys(statusCodes), 'cancelled', 'renewed', 'expired'];
  const options = states.map((name) => `<option${name === state ? ' selected' : ''}>${name}</option>`);
  return `<tr><td>${escapeHtml(number)}<td>${escapeHtml(service.name.en)}<td>${escapeHtml(owner?.email)}<td><form method="post" action="/control/move">
        <input type="hidden" name="number" value="${escapeHtml(number)}"><select name="state" aria-label="State">${options.join('')}</select>
        <input name="comment" aria-label="Comment" placeholder="Comment" value="${escapeHtml(comment)}"> <button>Move</button></form>`;
}

/**
 * Mocks of the external websites that the app opens. Each entry has the start of the URL path and a function that
 * creates the page.
 */
const mockPages: [path: string, (control: Control, url: URL, headers: Headers) => HttpReply][] = [
  ['/identity-provider/idshub/authorize', authorize],
  ['/identity-provider/idshub/logout', signOut],
  ['/HappinessMeter/', (_, url) => getSurveyPage(url)],
  ['/control', getControlPage],
  ['/portal/activate', activateAccount],
  ['/portal/reset-password', (_, url) => getResetPasswordPage(url)],
  ['/portal', () => createPage('بوابة فيلمو · Velmo portal', '')],
  ['/old-site', () => createPage('الموقع القديم · The old web site', '')],
  ['/chat', () => createPage('المحادثة الفورية · Live chat', '')],
  ['/stores', (_, url) => createPage('متجر التطبيقات · App store', `<p><bdi>${escapeHtml(url.pathname)}</bdi></p>`)],
  ['/website', (_, url) => createPage('موقع فيلمو · Velmo website', `<p><bdi>${escapeHtml(url.pathname)}</bdi></p>`)],
  [
    '/social-media',
    (_, url) => createPage('التواصل الاجتماعي · Social media', `<p><bdi>${escapeHtml(url.pathname)}</bdi></p>`),
  ],
  ['/complaints', () => createPage('الشكاوى والاقتراحات · Complaints and suggestions', '')],
];

export function getMockPage(control: Control, url: URL, headers: Headers): HttpReply | undefined {
  const mockPage = mockPages.find(([path]) => url.pathname.startsWith(path));
  if (!mockPage) return undefined;
  const [, createReply] = mockPage;
  return createReply(control, url, headers);
}
