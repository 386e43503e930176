// UAE PASS returns to the page of this script: after a sign-in with the result in the URL, after a sign-out without it.
// The browser tab of the app that has opened this page then reads the result and closes the page. If there is no such tab,
// this page opens the app itself.
(() => {
  const SESSION_KEY = 'uaepassSession';
  const CLOSE_TIMEOUT = 2000;

  /** Returns and removes the stored URL at which the next user signs in after the sign-out of the previous one. */
  const takeNextSignInUrl = () => {
    try {
      const signInUrl = localStorage.getItem(SESSION_KEY);
      const isSignInResult = /[?&](code|error)=/.test(location.search);
      if (!signInUrl.startsWith('http') || isSignInResult) return undefined;
      localStorage.removeItem(SESSION_KEY);
      return signInUrl;
    } catch {
      // The browser blocks the local storage, or it contains no session.
      return undefined;
    }
  };

  const openApp = () => location.replace(`./#/authstate${location.search}`);

  const nextSignInUrl = takeNextSignInUrl();
  if (nextSignInUrl) return location.replace(nextSignInUrl);
  try {
    // Fails if no tab has opened this page, or if that tab has another origin.
    opener.dispatchEvent(new CustomEvent('velmoReturn', { detail: window }));
    setTimeout(openApp, CLOSE_TIMEOUT);
  } catch {
    openApp();
  }
})();
