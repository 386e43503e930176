/** A number reads from left to right in Arabic too, and on one line; any other text reads as its own language does. */
export const directionOf = (text: string) => (/^[+\d][\d\s/:.()-]{0,24}$/.test(text) ? 'ltr' : 'auto');
