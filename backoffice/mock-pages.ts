import type { IncomingHttpHeaders as Headers } from 'node:http';
import type { Control } from './control';
import { demoPassword } from './data/accounts';
import { statusCodes } from './requests';
import type { HttpReply } from './api';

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

/** Adds what a stand-in gives back to the address that asked for it. */
function redirectBack(address: string, given: Record<string, string>) {
  const target = new URL(address);
  for (const [name, value] of Object.entries(given)) if (value) target.searchParams.set(name, value);
  return redirect(target.href);
}

/** The national digital identity returns only to addresses that it knows: of the web app, the portal, and the app on a phone. */
const isAllowedReturnUrl = (address: string) =>
  /^(http:\/\/(localhost|127\.0\.0\.1):\d+\/(authstate\.html|portal\/|API)|velmo:\/\/com\.velmo\.apps\/)$/.test(
    address,
  );

/** The real one is elsewhere, too, and the app sees nothing of it. */
const isAppOrigin = (url: URL) => url.hostname === 'localhost';
const redirectToOtherOrigin = (url: URL) => redirect(url.href.replace('localhost', '127.0.0.1'));

/** It remembers who has signed in, and asks whoever comes with `prompt=login` nevertheless. No frame of another site gets its cookie. */
const getSignedInId = ({ cookie }: Headers) => /\bidentity=([\w-]+)/.exec(cookie ?? '')?.[1];
const withSessionCookie = (httpReply: HttpReply, uuid: string, more = ''): HttpReply => ({
  ...httpReply,
  headers: {
    ...httpReply.headers,
    'Set-Cookie': `identity=${uuid}; Path=/identity-provider; HttpOnly; SameSite=Lax${more}`,
  },
});

function authorize({ backOffice }: Control, url: URL, headers: Headers): HttpReply {
  const query = url.searchParams;
  const returnTo = query.get('redirect_uri') ?? '';
  const state = query.get('state') ?? '';
  if (!isAllowedReturnUrl(returnTo)) return { status: 400 };

  // on a phone the page hands over to the identity's own app, which opens one of these two addresses
  const resumed = query.get('resumed');
  if (query.get('acr_values')?.endsWith('mobileondevice') && !resumed) {
    const resume = (more: string) => `${url.href}&resumed=${more}`;
    const given = new URLSearchParams({ successurl: resume('success'), failureurl: resume('failure') });
    return redirect(`uaepass://digitalid-users-ids/${query.get('state')}?${given}`);
  }
  if (!resumed && isAppOrigin(url)) return redirectToOtherOrigin(url);
  const { profiles } = backOffice.identityProvider;
  const known = query.get('prompt') === 'login' ? undefined : getSignedInId(headers);
  const answer = resumed === 'success' ? profiles[0].uuid : (resumed ?? query.get('person') ?? known);
  if (answer === 'failure') return redirectBack(returnTo, { error: 'access_denied', state });
  const person = profiles.find(({ uuid }) => uuid === answer);
  if (person)
    return withSessionCookie(
      redirectBack(returnTo, { code: backOffice.identityProvider.issueToken(person), state }),
      person.uuid,
    );

  const choose = (value: string) => escapeHtml(`${url.pathname}?${new URLSearchParams([...query, ['person', value]])}`);
  const choices = profiles.map(({ uuid, fullnameAR, fullnameEN }) => {
    const known = backOffice.accounts.some((account) => account.uuid === uuid);
    return `<a class="choice" href="${choose(uuid)}">${escapeHtml(fullnameAR)} · ${escapeHtml(fullnameEN)}${known ? '' : ' (لا حساب له · no account)'}</a>`;
  });
  return createPage(
    'الهوية الرقمية · Digital identity',
    `<p>اختر من يسجل الدخول. Choose who signs in.</p>${choices.join('')}<a class="choice" href="${choose('failure')}">رفض · Refuse</a>`,
  );
}

function signOut(_: Control, url: URL, headers: Headers): HttpReply {
  const returnTo = url.searchParams.get('redirect_uri') ?? '';
  if (!isAllowedReturnUrl(returnTo)) return { status: 400 };
  // the app's policy keeps its frames from going elsewhere; they would bring no cookie along
  if (isAppOrigin(url) && headers['sec-fetch-dest'] !== 'iframe') return redirectToOtherOrigin(url);
  return withSessionCookie(redirect(returnTo), '', '; Max-Age=0');
}

const getSurveyPage = (url: URL): HttpReply => {
  const query = url.searchParams;
  const english = query.get('lang') === 'en';
  const answers = english ? ['Happy', 'Neutral', 'Unhappy'] : ['سعيد', 'محايد', 'غير راضٍ'];
  const choices = answers.map(
    (answer) =>
      `<a class="choice" href="?${escapeHtml(new URLSearchParams([...query, ['answer', answer]]))}">${answer}</a>`,
  );
  const about = [query.get('serviceCode'), query.get('transactionId')].filter(Boolean).join(' · ');
  return createPage(
    english ? 'How was your experience?' : 'كيف كانت تجربتك؟',
    query.has('answer')
      ? `<p role="status">${english ? 'Thank you for your answer.' : 'شكراً لإجابتك.'}</p>`
      : `<p><bdi>${escapeHtml(about)}</bdi></p>${choices.join('')}`,
    english ? 'en' : 'ar',
    query.get('themecolor') === 'black',
  );
};

function activateAccount({ backOffice }: Control, url: URL): HttpReply {
  const email = url.searchParams.get('email') ?? '';
  const account = backOffice.findAccount(email);
  if (!account || backOffice.oneTimeCodes.check(email, url.searchParams.get('code')) !== 'right')
    return createPage('الرابط غير صالح · The link is not valid', '');
  if (account.status === 1) account.status = 0;
  return createPage('تم تأكيد البريد الإلكتروني · E-mail address confirmed', `<p>${escapeHtml(email)}</p>`);
}

const getResetPasswordPage = (url: URL): HttpReply =>
  createPage(
    'كلمة مرور جديدة · New password',
    `<form method="post" action="/control/resetPassword">
      ${['email', 'token'].map((name) => `<input type="hidden" name="${name}" value="${escapeHtml(url.searchParams.get(name))}">`).join('')}
      <input type="password" name="password" required minlength="8" aria-label="كلمة المرور · Password"> <button>حفظ · Save</button></form>`,
  );

/** Everything by hand: who can sign in, the last codes, and the requests with a way to move them. */
function getControlPage({ backOffice }: Control): HttpReply {
  const option = (state: string, current: string) => `<option${state === current ? ' selected' : ''}>${state}</option>`;
  const all = [...Object.keys(statusCodes), 'cancelled', 'renewed', 'expired'];
  const accounts = backOffice.accounts.map(
    ({ email, status }) =>
      `<tr><td>${escapeHtml(email)}<td>${['active', 'not confirmed', 'not approved'][status]}<td>${escapeHtml(backOffice.oneTimeCodes.getLatest(email)?.code)}`,
  );
  const requests = backOffice.requestStore.all
    .filter(({ owner, mainRequest }) => owner ?? mainRequest)
    .slice(0, 100)
    .map(
      ({ number, service, owner, state, comment }) =>
        `<tr><td>${escapeHtml(number)}<td>${escapeHtml(service.name.en)}<td>${escapeHtml(owner?.email)}<td><form method="post" action="/control/move">
        <input type="hidden" name="number" value="${escapeHtml(number)}"><select name="state" aria-label="State">${all.map((one) => option(one, state)).join('')}</select>
        <input name="comment" aria-label="Comment" placeholder="Comment" value="${escapeHtml(comment)}"> <button>Move</button></form>`,
    );
  return createPage(
    'Velmo back office',
    `<p>Every demo account has the password <b>${escapeHtml(demoPassword)}</b>.</p>
    <h2>Accounts</h2><table><tr><th>E-mail<th>State<th>Last code${accounts.join('')}</table>
    <h2>Requests</h2><table><tr><th>Number<th>Service<th>Applicant<th>State${requests.join('')}</table>
    <h2>Ramadan companion: ${backOffice.isRamadanPublished ? 'published' : 'not published'}</h2>
    <form method="post" action="/control/ramadan"><button name="publish" value="${!backOffice.isRamadanPublished}">${backOffice.isRamadanPublished ? 'Take back' : 'Publish'}</button></form>`,
    'en',
  );
}

/** The pages that stand in for everything outside the app, by the beginning of their address. */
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

export const getMockPage = (control: Control, url: URL, headers: Headers): HttpReply | undefined =>
  mockPages.find(([path]) => url.pathname.startsWith(path))?.[1](control, url, headers);
