// Runs before the first paint. Applies the theme and the language of the last visit to the start screen. Shows an error
// there if the app fails to load, or if the browser is too old for it.
(() => {
  const getStored = (key) => {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  };
  // The app numbers its history entries. A URL that the user opens while the app still loads becomes the second entry.
  history.replaceState({ depth: 0, ...history.state }, '');

  const { body, documentElement: html } = document;

  // The Android app leaves the areas of the system bars free, because these bars have their own background.
  const viewport = document.querySelector('[name=viewport]');
  if ('androidBridge' in window) viewport.content = 'width=device-width, initial-scale=1';

  const hasStoredTheme = getStored('themeChanged') === 'false';
  const isDark = hasStoredTheme
    ? getStored('theme') === 'blackTheme'
    : matchMedia('(prefers-color-scheme: dark)').matches;
  body.classList.toggle('blackTheme', isDark);

  html.lang = getStored('lang') === 'en' ? 'en' : 'ar';

  const startScreen = document.getElementById('start');
  const showMessage = (id) => {
    startScreen.querySelectorAll('span').forEach((loadingText) => (loadingText.hidden = true));
    document.getElementById(id).hidden = false;
  };
  addEventListener('error', ({ message }) => /SyntaxError/.test(message) && showMessage('too-old'));

  // If a required file fails to load, the page reloads, because a cached index.html can name files that a newer version
  // has replaced. `window.name` marks this reload, because it survives the reload but no navigation inside the app changes
  // it. After a marked reload, the page reloads again only if the missing file was unavailable and is available again.
  const RELOAD_MARK = 'velmo starts anew';
  const RETRY_INTERVAL = 3000;
  const REQUEST_TIMEOUT = 9000;

  const isMarkedReload = window.name === RELOAD_MARK;
  if (isMarkedReload) window.name = '';
  let canReload = !isMarkedReload;
  /** URL of the missing file, or empty if the server is checked instead. Undefined while no file is missing. */
  let missingFile;

  const reload = () => {
    window.name = RELOAD_MARK;
    location.reload();
  };

  /** Whether a file, or by default the page itself, can be loaded. */
  const isAvailable = async (file) => {
    const request = new AbortController();
    setTimeout(() => request.abort(), REQUEST_TIMEOUT);
    try {
      const { headers, ok } = await fetch(file || location.href, { cache: 'no-store', signal: request.signal });
      // A captive portal responds with an HTML page instead of the file.
      const isCaptivePortal = file && /html/.test(headers.get('Content-Type'));
      return ok && !isCaptivePortal;
    } catch {
      return false;
    } finally {
      request.abort();
    }
  };

  // While offline, a reload would replace the page with an error page of the browser. `navigator.onLine` can be wrong.
  document.querySelector('#lost button').onclick = async () => {
    if (navigator.onLine || (await isAvailable())) reload();
  };

  const reloadWhenAvailable = async () => {
    const isFileAvailable = await isAvailable(missingFile);
    const hasAppStarted = !startScreen.isConnected;
    if (hasAppStarted) return;
    if (isFileAvailable && canReload) return reload();
    if (!isFileAvailable) canReload = true;
    showMessage('lost');
    setTimeout(reloadWhenAvailable, RETRY_INTERVAL);
  };
  const onFileMissing = (file) => {
    const isAlreadyWaiting = missingFile !== undefined;
    if (isAlreadyWaiting) return;
    missingFile = (isMarkedReload && file) || '';
    reloadWhenAvailable();
  };
  addEventListener('velmoLost', ({ detail }) => onFileMissing(detail));
  addEventListener(
    'error',
    ({ target }) => target !== window && target.matches('[src^=main]') && onFileMissing(target.src),
    true,
  );

  // The app is unreadable without its stylesheet.
  const stylesheet = document.querySelector('[href^=styles]');
  const checkStylesheet = () => {
    const hasStyles = getComputedStyle(html).getPropertyValue('--velmo-touch');
    if (hasStyles) return;
    body.textContent = '';
    body.append(startScreen);
    // The app removes the start screen by its ID when it has started.
    startScreen.id = '';
    onFileMissing(stylesheet.href);
  };
  // Most browsers run this script after the stylesheet has loaded or failed. In others, the app may start first.
  if (stylesheet.sheet) checkStylesheet();
  else addEventListener('load', checkStylesheet);
})();
