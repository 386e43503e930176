// The national identity returns here, after a sign-in with its answer in the address, after a sign-out without one. The
// window of the app that has opened this one takes the answer and closes it at once. Where there is none, this window goes
// on by itself.
(() => {
  /** Where somebody signs in once the person before him has been signed out. */
  const takeNext = () => {
    try {
      const next = localStorage.getItem('uaepassSession');
      if (!next.startsWith('http') || /[?&](code|error)=/.test(location.search)) return undefined;
      localStorage.removeItem('uaepassSession');
      return next;
    } catch {
      return undefined;
    }
  };
  const goOn = () => location.replace(`./#/authstate${location.search}`);
  const next = takeNext();
  if (next) return location.replace(next);
  try {
    // only a window of the app's own origin can be told
    opener.dispatchEvent(new CustomEvent('velmoReturn', { detail: window }));
    setTimeout(goOn, 2000);
  } catch {
    goOn();
  }
})();
