/**
 * Whether the user operates the device by touch, so that text inputs open an on-screen keyboard. The app does not detect
 * hardware keyboards of tablets.
 */
export const hasOnScreenKeyboard = () => !!globalThis.matchMedia?.('(pointer: coarse)').matches;
