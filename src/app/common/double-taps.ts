/** Longest time between the two taps of a double tap, in milliseconds. */
const MAX_PAUSE = 500;
/** Largest distance between the two taps of a double tap, in pixels. */
const MAX_DISTANCE = 20;
/** Matches everything that reacts to a tap, also the rows of a picker and the backdrop of a modal. */
const CONTROLS = 'a, button, label, ion-backdrop, [role=slider] > *';

interface Tap {
  control?: EventTarget;
  x: number;
  y: number;
  /** Time at which the finger has left the screen. */
  end: number;
  /** Number of quick taps at this position until now, including this one. */
  count: number;
}

/**
 * Ignores the second tap of a double tap if it hits another control than the first one. Otherwise, a double tap on
 * "Confirm" in a list would also hit "Cancel" in the form behind it. Further quick taps count.
 */
export function ignoreDoubleTaps(page: Document) {
  let previousTap: Tap = { x: 0, y: 0, end: -Infinity, count: 0 };
  /** Time at which a finger has touched the screen. Undefined if the next click comes from a mouse, a key or a label. */
  let touchStart: number | undefined;

  const onPointerDown = ({ pointerType, timeStamp }: PointerEvent) => {
    touchStart = pointerType === 'touch' ? timeStamp : undefined;
  };
  const onClick = (event: MouseEvent) => {
    if (touchStart === undefined) return;
    const { clientX: x, clientY: y, timeStamp: end } = event;
    const isNear = Math.hypot(x - previousTap.x, y - previousTap.y) < MAX_DISTANCE;
    const isQuick = touchStart - previousTap.end < MAX_PAUSE;
    const count = isNear && isQuick ? previousTap.count + 1 : 1;
    const control = findControl(event);
    // If the first tap has hit no control, the user may have missed it.
    const isUnintended = count === 2 && !!previousTap.control && control !== previousTap.control;
    previousTap = { control, x, y, end, count };
    touchStart = undefined;
    if (!isUnintended) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  page.addEventListener('pointerdown', onPointerDown, { capture: true });
  page.addEventListener('click', onClick, { capture: true });
}

/** Returns the control that the user has tapped, if any. */
const findControl = (event: Event): EventTarget | undefined =>
  event.composedPath().find((target) => target instanceof Element && target.matches(CONTROLS));
