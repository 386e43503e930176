/**
 * How long a finger must rest on the marker before it can be dragged, in milliseconds. Shorter touches scroll the page.
 */
export const LONG_PRESS_DURATION = 300;
