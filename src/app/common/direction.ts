/** Those of "8 AM" belong to the number. */
const LETTER = /\p{L}(?<!\p{Nd}\s?(?:[ap]|[ap]\.?m))/iu;

/**
 * A text reads as its first word does. One of numbers alone has none and follows what is around it: "9:00 - 14:00" begins
 * where the other lines begin.
 */
export function directionOf(text: string, around = document.dir) {
  const [letter] = LETTER.exec(text) ?? [];
  return letter ? (/\p{Script=Arabic}/u.test(letter) ? 'rtl' : 'ltr') : around;
}
