/** So many milliseconds a finger rests on a marker before that follows it: a thumb may only scroll past. */
export const HOLD = 300;
