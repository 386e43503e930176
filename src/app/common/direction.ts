const HALF_OF_DAY = /\p{Nd}\s?[ap]\.?m\b/giu;

/**
 * A text reads as its first word does. One of numbers alone has none and follows what is around it: "9:00 - 14:00" begins
 * where the other lines begin.
 */
export function directionOf(text: string, around = document.dir) {
  const letter = /\p{L}/u.exec(text.replace(HALF_OF_DAY, ''))?.[0];
  return letter ? (/\p{Script=Arabic}/u.test(letter) ? 'rtl' : 'ltr') : around;
}
