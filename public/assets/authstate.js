// The national identity returns here, with its answer in the address. The window of the app that has opened this one
// takes the answer and closes it. Where there is none, this window goes on with the answer by itself.
(() => {
  const isTaken = () => {
    try {
      // only a window of the app's own origin can be told
      return !opener.dispatchEvent(new CustomEvent('velmoReturn', { cancelable: true, detail: window }));
    } catch {
      return false;
    }
  };
  if (!isTaken()) location.replace(`./#/authstate${location.search}`);
})();
