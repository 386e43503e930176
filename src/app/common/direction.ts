/**
 * A text reads as its own language does. One of numbers alone has none and follows the page: "9:00 - 14:00" begins where
 * the lines around it begin.
 */
export const directionOf = (text: string) => (/^[^\p{L}]{1,25}$/u.test(text) ? document.dir : 'auto');
