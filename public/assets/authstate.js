// UAE PASS returns to the page of this script: after a sign-in with the result in the URL, after a sign-out without it.
(() => {
  /** Milliseconds after which this tab opens the app itself, because the tab of the app may no longer exist. */
  const CLOSE_TIMEOUT = 2000;

  /** Returns the URL at which the next user signs in, if the app has signed out the previous user for this purpose. */
  const takeNextSignInUrl = () => {
    const isSignInResult = /[?&](code|error)=/.test(location.search);
    if (isSignInResult) return null;
    try {
      const signInUrl = localStorage.getItem('uaepassSession');
      if (!signInUrl?.startsWith('http')) return null;
      localStorage.removeItem('uaepassSession');
      localStorage.removeItem('uaepassSessionOpen');
      return signInUrl;
    } catch {
      // The browser blocks the local storage.
      return null;
    }
  };

  const openApp = () => location.replace(`./#/authstate${location.search}`);

  const nextSignInUrl = takeNextSignInUrl();
  if (nextSignInUrl) {
    location.replace(nextSignInUrl);
  } else if (opener) {
    // The tab of the app continues the sign-in and closes this tab.
    opener.postMessage(location.href, location.origin);
    setTimeout(openApp, CLOSE_TIMEOUT);
  } else {
    openApp();
  }
})();
