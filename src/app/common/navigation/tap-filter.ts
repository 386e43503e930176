/** So long something has to be in sight before it takes a press at the place of the last one. */
const MIN_VISIBLE_TIME = 500;
/** How far apart the two taps of a double tap may be. */
const DOUBLE_TAP_TIME = 300;
/** How far apart two presses at one place may be. */
const TAP_RADIUS = 30;
/** How often the place is looked at, and after how long nobody waits there any more. */
const CHECK_INTERVAL = 100;
const CHECK_DURATION = 60_000;

/** The rows of a wheel, of which each tap brings another one under the finger. */
const PICKER_ROWS = 'app-wheel [role] > *';
const CONTROLS = `a, button, input, textarea, label, ion-toggle, .ion-activatable, ion-modal, ion-menu, ${PICKER_ROWS}`;

/** What turns on and off, or opens and closes. */
const TOGGLES = 'label, ion-toggle, ion-accordion > ion-item, button[aria-expanded]';

/** What can be pressed there; the kit's parts count as a whole. */
const getControlAt = (x: number, y: number) => document.elementFromPoint(x, y)?.closest(CONTROLS) ?? null;

/** What stands at the same place on the next page, and takes every press: the way back, and the turns of a list. */
function getRepeatedControlName(control: Element | null) {
  if (control?.querySelector(':scope > ion-icon[name="arrow-back"]')) return 'back';
  return control?.matches(':is(app-pager, app-ramadan-pager) *') && control.textContent;
}

const isSameToggle = (one: Element | null, other: Element | null) => {
  const found = one?.closest(TOGGLES);
  return !!found && found === other?.closest(TOGGLES);
};

const isSameControl = (one: Element | null, other: Element | null) =>
  one === other || (!!getRepeatedControlName(one) && getRepeatedControlName(one) === getRepeatedControlName(other));

/**
 * A press does what the person has seen. What has come under his finger since the last press, as something has opened,
 * closed or moved, takes none there for half a second. What the last press has hit counts every one; only what turns on
 * and off takes one in half a second, for fingers that tremble. On a wheel each tap is a step, but for the second one of a
 * double tap.
 */
export function ignoreAccidentalTaps(first: MouseEvent) {
  let isPointer = false;
  let { clientX: x, clientY: y } = first;
  /** When the last press was made, and when a busy phone got to it. */
  let lastTapTime = first.timeStamp;
  let lastTapHandled = performance.now();
  let lastControl = (first.target as Element).closest(CONTROLS);
  /** What is at that place now, and since when, if it has come after the press. */
  let visibleControl = lastControl;
  let visibleSince = -Infinity;

  const resetPosition = () => (x = -TAP_RADIUS);

  const checkControl = () => {
    const now = performance.now();
    const control = getControlAt(x, y);
    if (control !== visibleControl) visibleSince = now;
    visibleControl = control;
    if (now - lastTapHandled < CHECK_DURATION) return;
    clearInterval(checkTimer);
    resetPosition();
  };
  let checkTimer = setInterval(checkControl, CHECK_INTERVAL);

  const onClick = (event: MouseEvent) => {
    const { clientX, clientY, detail, buttons, timeStamp } = event;
    // neither a key nor a label's second event; Android's screen reader still holds a button down
    if (!isPointer || !detail || buttons) return;
    isPointer = false;
    checkControl();
    const control = getControlAt(clientX, clientY);
    const isNear = Math.hypot(clientX - x, clientY - y) < TAP_RADIUS;
    const isPickerTap = lastControl?.matches(PICKER_ROWS) && lastControl.parentElement === control?.parentElement;
    const isTooEarly = isPickerTap
      ? timeStamp - lastTapTime < DOUBLE_TAP_TIME
      : timeStamp - visibleSince < MIN_VISIBLE_TIME;
    const isRepeatedToggle = timeStamp - lastTapTime < MIN_VISIBLE_TIME && isSameToggle(control, lastControl);
    if (isRepeatedToggle || (isNear && isTooEarly && !isSameControl(control, lastControl))) {
      event.preventDefault();
      return event.stopImmediatePropagation();
    }
    // whoever has pressed where nothing stands yet still means what stood there
    if (control || !isNear) lastControl = control;
    [x, y, lastTapHandled, lastTapTime] = [clientX, clientY, performance.now(), timeStamp];
    visibleControl = control;
    visibleSince = -Infinity;
    clearInterval(checkTimer);
    checkTimer = setInterval(checkControl, CHECK_INTERVAL);
  };

  const listen = <K extends keyof WindowEventMap>(name: K, act: (event: WindowEventMap[K]) => void) =>
    window.addEventListener(name, act, { capture: true });
  // that of the iPhone's screen reader has no size
  listen('pointerdown', ({ width }) => (isPointer = width > 0));
  // the second press of a double click marks the text below it, and not that of the next page
  listen('mousedown', (event) => {
    if (event.detail > 1 && getControlAt(event.clientX, event.clientY) !== lastControl) event.preventDefault();
  });
  // whoever scrolls sees what he brings under his finger
  for (const name of ['pointercancel', 'wheel'] as const) listen(name, resetPosition);
  listen('click', onClick);
}
