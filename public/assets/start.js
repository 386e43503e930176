// Runs before the first paint: the start screen has the theme and the language of the last visit. It says so when the
// app cannot be fetched, or when the browser is too old to read it.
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

  const { body, documentElement: html } = document;

  // installed on Android the app stands between the system's bars, which have a ground of their own
  const viewport = document.querySelector('[name=viewport]');
  if ('androidBridge' in window) viewport.content = 'width=device-width, initial-scale=1';

  const dark =
    stored('themeChanged') === 'false'
      ? stored('theme') === 'blackTheme'
      : matchMedia('(prefers-color-scheme: dark)').matches;
  body.classList.toggle('blackTheme', dark);

  html.lang = stored('lang') === 'en' ? 'en' : 'ar';

  const say = (what) => {
    document.querySelectorAll('#start span').forEach((words) => (words.hidden = true));
    document.getElementById(what).hidden = false;
  };
  addEventListener('error', ({ message }) => /SyntaxError/.test(message) && say('too-old'));

  // an index.html out of the browser's cache may name files that a newer version has replaced: it is asked for once more
  const startAgain = () => {
    if (history.state.isFresh) {
      // nobody could read the app without its styles
      document.querySelector('app-root').remove();
      return say('lost');
    }
    history.replaceState({ ...history.state, isFresh: true }, '');
    location.reload();
  };
  const isNeeded = ({ target }) => target !== window && target.matches('[src^=main], [href^=styles]');
  // in some browsers this script waits for the styles, and hears nothing of their loss
  const { sheet } = document.querySelector('[href^=styles]');
  if (sheet && !sheet.cssRules.length) startAgain();
  else addEventListener('error', (event) => isNeeded(event) && startAgain(), true);
})();
