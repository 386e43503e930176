// Runs before the first paint: the start screen has the theme and the language of the last visit, and the texts, and
// the form of the sign-in, are on their way while the app itself still loads. A browser that is too old to read the app
// says so.
(() => {
  const stored = (key) => {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  };
  // an address that is opened while the app still loads is the second one on the way
  history.replaceState({ depth: 0, ...history.state }, '');

  const { body, documentElement: html, head } = document;

  // installed on Android the app stands between the system's bars, which have a ground of their own
  const viewport = document.querySelector('[name=viewport]');
  if ('androidBridge' in window) viewport.content = 'width=device-width, initial-scale=1';

  const dark =
    stored('themeChanged') === 'false'
      ? stored('theme') === 'blackTheme'
      : matchMedia('(prefers-color-scheme: dark)').matches;
  body.classList.toggle('blackTheme', dark);

  html.lang = stored('lang') === 'en' ? 'en' : 'ar';
  const preload = (href) =>
    head.append(
      Object.assign(document.createElement('link'), { rel: 'preload', as: 'fetch', crossOrigin: 'anonymous', href }),
    );
  preload(`assets/i18n/${html.lang}.json`);
  if (location.hash.startsWith('#/sign-in')) preload('assets/forms/login-form.json');

  addEventListener('error', ({ message }) => {
    if (!/SyntaxError/.test(message)) return;
    document.querySelectorAll('#start [lang]').forEach((words) => (words.hidden = words.localName === 'span'));
  });
})();
