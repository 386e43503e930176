/** So many milliseconds a finger rests on a marker before that follows it: a thumb may only scroll past. */
export const LONG_PRESS_DURATION = 300;
