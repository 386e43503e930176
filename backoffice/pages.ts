/*
 * Answers requests for simulated outside pages (a sign-in provider, a survey, a portal, shops) and
 * for a manual control desk, with small HTML pages or redirects built as Reply objects. A lookup
 * by address prefix picks the handler, which reads its input from the query and, for sign-in and
 * sign-out, from the headers. Sign-in spans several requests: its progress travels in the query,
 * while a cookie remembers the chosen person. Accounts, codes and requests live in the office
 * object that the control passes in, so the desk shows their state at the moment it is loaded.
 */
import type { IncomingHttpHeaders as Headers } from 'node:http';
import type { Control } from './control';
import { password } from './data/people';
import { states } from './requests';
import type { Reply } from './api';

/**
 * Null and undefined become an empty string, and the five characters that matter in HTML text and
 * quoted attributes become numeric references, so `<` turns into `&#60;`. Values from a query or
 * from the office pass through here before they enter a template.
 */
const safe = (text: unknown) => String(text ?? '').replace(/[&<>"']/g, (letter) => `&#${letter.charCodeAt(0)};`);

/**
 * The title is escaped here but `content` is inserted as it is, so callers must escape each value
 * inside it. Any language other than `en` gives an Arabic page that runs from right to left.
 */
const page = (title: string, content: string, language = 'ar', dark = false): Reply => ({
  status: 200,
  type: 'text/html; charset=utf-8',
  content: `<!doctype html>
<html lang="${language === 'en' ? 'en' : 'ar'}" dir="${language === 'en' ? 'ltr' : 'rtl'}">
<meta charset="utf-8"><meta name="viewport" content="width=device-width, initial-scale=1"><title>${safe(title)}</title>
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
<h1>${safe(title)}</h1>
${content}
</html>`,
});

const redirect = (location: string): Reply => ({ status: 302, headers: { Location: location } });

/** Adds what a stand-in gives back to the address that asked for it. */
function back(address: string, given: Record<string, string>) {
  // Empty values are left out, so a caller that sent no `state` gets none back.
  const target = new URL(address);
  for (const [name, value] of Object.entries(given)) if (value) target.searchParams.set(name, value);
  return redirect(target.href);
}

/** The national digital identity returns only to addresses that it knows: of the web app, the portal, and the app on a phone. */
const isKnown = (address: string) =>
  /^(http:\/\/(localhost|127\.0\.0\.1):\d+\/(authstate\.html|portal\/|API)|velmo:\/\/com\.velmo\.apps\/)$/.test(
    address,
  );

/** The real one is elsewhere, too, and the app sees nothing of it. */
const isHere = (url: URL) => url.hostname === 'localhost';
/**
 * `replace` with a string changes only the first match, which is the host. A `redirect_uri`
 * further along that also contains localhost stays as it was.
 */
const elsewhere = (url: URL) => redirect(url.href.replace('localhost', '127.0.0.1'));

/** It remembers who has signed in, and asks whoever comes with `prompt=login` nevertheless. No frame of another site gets its cookie. */
const remembered = ({ cookie }: Headers) => /\bidentity=([\w-]+)/.exec(cookie ?? '')?.[1];
/**
 * The headers of the reply are spread first so that the Location of a redirect survives. The
 * cookie's path covers both sign-in and sign-out, and `more` lets sign-out add an expiry.
 */
const remember = (reply: Reply, uuid: string, more = ''): Reply => ({
  ...reply,
  headers: {
    ...reply.headers,
    'Set-Cookie': `identity=${uuid}; Path=/identity-provider; HttpOnly; SameSite=Lax${more}`,
  },
});

/**
 * The order of the steps matters: the return address is checked first, then comes the detour
 * through the phone's app, then the change of host, and only then is an answer looked for. Without
 * a usable answer the visitor gets the list of people, whose links lead back here with `person`
 * set.
 */
function authorize({ office }: Control, url: URL, headers: Headers): Reply {
  const query = url.searchParams;
  const returnTo = query.get('redirect_uri') ?? '';
  const state = query.get('state') ?? '';
  // A missing `redirect_uri` has become an empty string, which fails this test too. Every later
  // redirect to `returnTo` relies on it.
  if (!isKnown(returnTo)) return { status: 400 };

  // on a phone the page hands over to the identity's own app, which opens one of these two addresses
  const resumed = query.get('resumed');
  if (query.get('acr_values')?.endsWith('mobileondevice') && !resumed) {
    // Appending with `&` works because the address already has a query: without `redirect_uri` it
    // would not have got this far.
    const resume = (more: string) => `${url.href}&resumed=${more}`;
    // URLSearchParams encodes both addresses, so their own `&` and `=` stay inside one parameter
    // each.
    const given = new URLSearchParams({ successurl: resume('success'), failureurl: resume('failure') });
    return redirect(`uaepass://digitalid-users-ids/${query.get('state')}?${given}`);
  }
  // A return from the phone's app carries `resumed` and skips this change of host.
  if (!resumed && isHere(url)) return elsewhere(url);
  const { people } = office.identities;
  const known = query.get('prompt') === 'login' ? undefined : remembered(headers);
  // Success on the phone always means the first person. Otherwise an explicit choice wins over the
  // cookie, which is why the links on the page work even though they still carry `prompt=login`.
  const answer = resumed === 'success' ? people[0].uuid : (resumed ?? query.get('person') ?? known);
  // A refusal returns before `remember`, so it leaves an existing cookie untouched.
  if (answer === 'failure') return back(returnTo, { error: 'access_denied', state });
  const person = people.find(({ uuid }) => uuid === answer);
  if (person) return remember(back(returnTo, { code: office.identities.give(person), state }), person.uuid);

  // The whole query is kept, so `redirect_uri` and `state` survive the extra step through the
  // page.
  const choose = (value: string) => safe(`${url.pathname}?${new URLSearchParams([...query, ['person', value]])}`);
  const choices = people.map(({ uuid, fullnameAR, fullnameEN }) => {
    const known = office.accounts.some((account) => account.uuid === uuid);
    return `<a class="choice" href="${choose(uuid)}">${safe(fullnameAR)} · ${safe(fullnameEN)}${known ? '' : ' (لا حساب له · no account)'}</a>`;
  });
  return page(
    'الهوية الرقمية · Digital identity',
    `<p>اختر من يسجل الدخول. Choose who signs in.</p>${choices.join('')}<a class="choice" href="${choose('failure')}">رفض · Refuse</a>`,
  );
}

function forget(_: Control, url: URL, headers: Headers): Reply {
  const returnTo = url.searchParams.get('redirect_uri') ?? '';
  if (!isKnown(returnTo)) return { status: 400 };
  // the app's policy keeps its frames from going elsewhere; they would bring no cookie along
  if (isHere(url) && headers['sec-fetch-dest'] !== 'iframe') return elsewhere(url);
  // An empty value with `Max-Age=0` makes the browser drop the cookie; name and path must match
  // those set at sign-in.
  return remember(redirect(returnTo), '', '; Max-Age=0');
}

/**
 * Both views share one address: the links begin with `?`, so they reload the same path with
 * `answer` added, and its presence switches to the thanks.
 */
const survey = (url: URL): Reply => {
  const query = url.searchParams;
  const english = query.get('lang') === 'en';
  const answers = english ? ['Happy', 'Neutral', 'Unhappy'] : ['سعيد', 'محايد', 'غير راضٍ'];
  const choices = answers.map(
    (answer) => `<a class="choice" href="?${safe(new URLSearchParams([...query, ['answer', answer]]))}">${answer}</a>`,
  );
  // Missing parts are dropped before joining, so a lone transaction ID appears without a
  // separator.
  const about = [query.get('serviceCode'), query.get('transactionId')].filter(Boolean).join(' · ');
  return page(
    english ? 'How was your experience?' : 'كيف كانت تجربتك؟',
    query.has('answer')
      ? `<p role="status">${english ? 'Thank you for your answer.' : 'شكراً لإجابتك.'}</p>`
      : `<p><bdi>${safe(about)}</bdi></p>${choices.join('')}`,
    english ? 'en' : 'ar',
    query.get('themecolor') === 'black',
  );
};

function activate({ office }: Control, url: URL): Reply {
  const email = url.searchParams.get('email') ?? '';
  const account = office.account(email);
  // An unknown address and a wrong code lead to the same page, and the code is checked only if the
  // account exists.
  if (!account || office.codes.check(email, url.searchParams.get('code')) !== 'right')
    return page('الرابط غير صالح · The link is not valid', '');
  // Only status 1, not confirmed, moves to 0, active. An account with status 2 still waits for
  // approval after its address is confirmed.
  if (account.status === 1) account.status = 0;
  return page('تم تأكيد البريد الإلكتروني · E-mail address confirmed', `<p>${safe(email)}</p>`);
}

const resetPassword = (url: URL): Reply =>
  page(
    'كلمة مرور جديدة · New password',
    `<form method="post" action="/control/resetPassword">
      ${['email', 'token'].map((name) => `<input type="hidden" name="${name}" value="${safe(url.searchParams.get(name))}">`).join('')}
      <input type="password" name="password" required minlength="8" aria-label="كلمة المرور · Password"> <button>حفظ · Save</button></form>`,
  );

/** Everything by hand: who can sign in, the last codes, and the requests with a way to move them. */
function desk({ office }: Control): Reply {
  const option = (state: string, current: string) => `<option${state === current ? ' selected' : ''}>${state}</option>`;
  const all = [...Object.keys(states), 'cancelled', 'renewed', 'expired'];
  const accounts = office.accounts.map(
    ({ email, status }) =>
      `<tr><td>${safe(email)}<td>${['active', 'not confirmed', 'not approved'][status]}<td>${safe(office.codes.last(email)?.code)}`,
  );
  // Requests with neither an owner nor a main request are dropped before the cut, so they use up
  // none of the 100 rows.
  const requests = office.requests.all
    .filter(({ owner, main }) => owner ?? main)
    .slice(0, 100)
    .map(
      ({ number, service, owner, state, comment }) =>
        `<tr><td>${safe(number)}<td>${safe(service.name.en)}<td>${safe(owner?.email)}<td><form method="post" action="/control/move">
        <input type="hidden" name="number" value="${safe(number)}"><select name="state" aria-label="State">${all.map((one) => option(one, state)).join('')}</select>
        <input name="comment" aria-label="Comment" placeholder="Comment" value="${safe(comment)}"> <button>Move</button></form>`,
    );
  // The button submits the opposite of the current setting: while `ramadan` is false, its value is
  // `true` and its label is Publish.
  return page(
    'Velmo back office',
    `<p>Every demo account has the password <b>${safe(password)}</b>.</p>
    <h2>Accounts</h2><table><tr><th>E-mail<th>State<th>Last code${accounts.join('')}</table>
    <h2>Requests</h2><table><tr><th>Number<th>Service<th>Applicant<th>State${requests.join('')}</table>
    <h2>Ramadan companion: ${office.ramadan ? 'published' : 'not published'}</h2>
    <form method="post" action="/control/ramadan"><button name="publish" value="${!office.ramadan}">${office.ramadan ? 'Take back' : 'Publish'}</button></form>`,
    'en',
  );
}

/** The pages that stand in for everything outside the app, by the beginning of their address. */
const pages: [path: string, (control: Control, url: URL, headers: Headers) => Reply][] = [
  ['/identity-provider/idshub/authorize', authorize],
  ['/identity-provider/idshub/logout', forget],
  ['/HappinessMeter/', (_, url) => survey(url)],
  ['/control', desk],
  ['/portal/activate', activate],
  ['/portal/reset-password', (_, url) => resetPassword(url)],
  ['/portal', () => page('بوابة فيلمو · Velmo portal', '')],
  ['/old-site', () => page('الموقع القديم · The old web site', '')],
  ['/chat', () => page('المحادثة الفورية · Live chat', '')],
  ['/stores', (_, url) => page('متجر التطبيقات · App store', `<p><bdi>${safe(url.pathname)}</bdi></p>`)],
  ['/website', (_, url) => page('موقع فيلمو · Velmo website', `<p><bdi>${safe(url.pathname)}</bdi></p>`)],
  ['/social-media', (_, url) => page('التواصل الاجتماعي · Social media', `<p><bdi>${safe(url.pathname)}</bdi></p>`)],
  ['/complaints', () => page('الشكاوى والاقتراحات · Complaints and suggestions', '')],
];

/**
 * The first matching prefix wins, so `/portal/activate` must stand before `/portal` in the list.
 * An address that matches nothing gives undefined rather than an error page.
 */
export const standIn = (control: Control, url: URL, headers: Headers): Reply | undefined =>
  pages.find(([path]) => url.pathname.startsWith(path))?.[1](control, url, headers);
