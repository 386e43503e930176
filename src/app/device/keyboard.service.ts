/** Whether the main input of the device is a touchscreen. The user then types on an on-screen keyboard. */
export const hasOnScreenKeyboard = () => !!globalThis.matchMedia?.('(pointer: coarse)').matches;

/**
 * Returns the input itself if it is still in the document. Otherwise returns the new element with the same ID, which
 * the form has rendered instead.
 */
export function findRerenderedInput(input: Element | null): HTMLElement | null {
  if (input?.isConnected) return input as HTMLElement;
  return document.getElementById(input?.id ?? '');
}
