// Runs before the first paint. Applies the theme and the language of the last visit to the start screen, and shows an
// error there if the app cannot start.
(() => {
  const getStored = (key) => {
    try {
      return localStorage.getItem(key);
    } catch {
      // The browser blocks the local storage.
      return null;
    }
  };
  // Gives the first history entry a state, because the app takes an entry without a state for a URL that the user has typed.
  history.replaceState({ depth: 0, ...history.state }, '');

  // The Android app leaves the areas of the system bars free, because these bars have their own background.
  const viewport = document.querySelector('[name=viewport]');
  if ('androidBridge' in window) viewport.content = 'width=device-width, initial-scale=1';

  const hasSelectedTheme = getStored('themeChanged') === 'false';
  const isSystemDark = matchMedia('(prefers-color-scheme: dark)').matches;
  const isDark = hasSelectedTheme ? getStored('theme') === 'blackTheme' : isSystemDark;
  document.body.classList.toggle('blackTheme', isDark);
  document.documentElement.lang = getStored('lang') === 'en' ? 'en' : 'ar';

  const startScreen = document.getElementById('start');
  startScreen.querySelector('button').onclick = () => location.reload();

  /** Replaces the app with one of the two error messages of the start screen: "lost" or "too-old". */
  const showError = (id) => {
    startScreen.querySelectorAll('span').forEach((loadingText) => (loadingText.hidden = true));
    // The app may already have removed the start screen from the document.
    startScreen.querySelector(`#${id}`).hidden = false;
    document.body.replaceChildren(startScreen);
  };

  // The app fires this event if it cannot load its translations or its first page.
  addEventListener('velmoStartError', () => showError('lost'));
  // Load errors of scripts do not bubble, so this listener needs the capture phase.
  addEventListener(
    'error',
    ({ target, message }) => {
      const isMainScript = target !== window && target.matches('[src^=main]');
      if (isMainScript) showError('lost');
      // Old browsers cannot parse the scripts of the app.
      const isStarting = startScreen.isConnected;
      if (isStarting && /SyntaxError/.test(message)) showError('too-old');
    },
    true,
  );
  // A stylesheet may fail before this script runs. The app is unreadable without it.
  addEventListener('load', () => {
    const hasStyles = getComputedStyle(document.body).getPropertyValue('--velmo-touch');
    if (!hasStyles) showError('lost');
  });
})();
