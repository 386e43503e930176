/** Replaces the app with the error message of the start screen. The script assets/start.js handles this event. */
export const showStartError = () => dispatchEvent(new Event('velmoStartError'));
