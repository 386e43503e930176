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

  const start = document.getElementById('start');
  const say = (what) => {
    start.querySelectorAll('span').forEach((words) => (words.hidden = true));
    document.getElementById(what).hidden = false;
  };
  addEventListener('error', ({ message }) => /SyntaxError/.test(message) && say('too-old'));

  // Where a file is lost without which nothing can be shown, the app starts anew: an index.html out of the browser's cache
  // may name files that a newer version has replaced. That start is marked where no step through the app wipes the mark.
  // It leads to another one only if the lost file was away when it was asked for, and has come back.
  const mark = 'velmo starts anew';
  const isMarked = window.name === mark;
  if (isMarked) window.name = '';
  let mayStart = !isMarked;
  let lost;
  const startAnew = () => {
    window.name = mark;
    location.reload();
  };
  const isThere = async (file) => {
    const patience = new AbortController();
    setTimeout(() => patience.abort(), 9000);
    try {
      const { headers, ok } = await fetch(file || location.href, { cache: 'no-store', signal: patience.signal });
      // the network of a hotel answers with a page of its own
      return ok && !(file && /html/.test(headers.get('Content-Type')));
    } catch {
      return false;
    } finally {
      patience.abort();
    }
  };
  // Offline, the browser would show a page of its own. Some call themselves offline when they are not.
  document.querySelector('#lost button').onclick = async () => {
    if (navigator.onLine || (await isThere())) startAnew();
  };
  const wait = async () => {
    const isBack = await isThere(lost);
    // the app has found its page meanwhile
    if (!start.isConnected) return;
    if (isBack && mayStart) return startAnew();
    mayStart = mayStart || !isBack;
    say('lost');
    setTimeout(wait, 3000);
  };
  const lose = (file) => {
    if (lost !== undefined) return;
    lost = (isMarked && file) || '';
    wait();
  };
  addEventListener('velmoLost', ({ detail }) => lose(detail));
  addEventListener('error', ({ target }) => target !== window && target.matches('[src^=main]') && lose(target.src), true);

  // nobody could read the app without its styles
  const styles = document.querySelector('[href^=styles]');
  const checkStyles = () => {
    if (getComputedStyle(html).getPropertyValue('--velmo-touch')) return;
    body.textContent = '';
    body.append(start);
    // an app that has begun would take it away
    start.id = '';
    lose(styles.href);
  };
  // most browsers let this script wait for them; in others the app may begin before they are lost
  if (styles.sheet) checkStyles();
  else addEventListener('load', checkStyles);
})();
