/** Milliseconds for which a control ignores taps after it has appeared at the position of the last tap. */
const MIN_VISIBLE_TIME = 500;
/** Maximum time between the two taps of a double tap, in milliseconds. */
const DOUBLE_TAP_TIME = 300;
/** Maximum distance in pixels between two taps that count as taps at the same position. */
const TAP_RADIUS = 30;
/** Milliseconds between two checks whether another control has appeared at the position of the last tap. */
const CHECK_INTERVAL = 100;
/**
 * Milliseconds after a tap during which the app checks whether another control has appeared at the position of the tap.
 */
const CHECK_DURATION = 60_000;

/** Rows of a picker column. A tap on a row scrolls the column, so that another row appears below the finger. */
const PICKER_ROWS = 'app-wheel [role] > *';
const CONTROLS = `a, button, input, textarea, label, ion-toggle, .ion-activatable, ion-modal, ion-menu, ${PICKER_ROWS}`;

/** Controls that a second tap would switch back to their previous state. */
const TOGGLES = 'label, ion-toggle, ion-accordion > ion-item, button[aria-expanded]';

/** Returns the control at a position on the screen, if any. An Ionic component counts as one control. */
const getControlAt = (x: number, y: number) => document.elementFromPoint(x, y)?.closest(CONTROLS) ?? null;

/** Returns a name for back buttons and pager buttons, which users tap several times in a row on purpose. */
function getRepeatedControlName(control: Element | null): string | undefined {
  if (control?.querySelector(':scope > ion-icon[name="arrow-back"]')) return 'back';
  const isInPager = control?.matches(':is(app-pager, app-ramadan-pager) *');
  return isInPager ? control!.textContent : undefined;
}

function isSameToggle(control: Element | null, other: Element | null): boolean {
  const toggle = control?.closest(TOGGLES);
  return !!toggle && toggle === other?.closest(TOGGLES);
}

function isSameControl(control: Element | null, other: Element | null): boolean {
  if (control === other) return true;
  const name = getRepeatedControlName(control);
  return !!name && name === getRepeatedControlName(other);
}

/** Ignores a tap on a control that has just appeared under the finger, and a quick second tap on a toggle. */
export function ignoreAccidentalTaps(firstTap: MouseEvent) {
  let isPointer = false;
  let { clientX: x, clientY: y } = firstTap;
  let lastTapTime = firstTap.timeStamp;
  /** Time at which the app has handled the last tap. On a slow phone, this is later than the tap itself. */
  let lastTapHandled = performance.now();
  let lastControl = (firstTap.target as Element).closest(CONTROLS);
  /** The control that is now at the position of the last tap. */
  let visibleControl = lastControl;
  /** Time at which `visibleControl` has appeared. -Infinity if it was already visible at the last tap. */
  let visibleSince = -Infinity;

  const isNearLastTap = ({ clientX, clientY }: MouseEvent) => Math.hypot(clientX - x, clientY - y) < TAP_RADIUS;

  /** Forgets the position of the last tap, so that the app does not ignore the next tap. */
  const resetPosition = () => {
    x = -TAP_RADIUS;
  };

  /** Checks whether another control has appeared at the position of the last tap. */
  const checkControl = () => {
    const now = performance.now();
    const control = getControlAt(x, y);
    if (control !== visibleControl) visibleSince = now;
    visibleControl = control;
    const isExpired = now - lastTapHandled >= CHECK_DURATION;
    if (!isExpired) return;
    clearInterval(checkTimer);
    resetPosition();
  };
  let checkTimer = setInterval(checkControl, CHECK_INTERVAL);

  const isAccidentalTap = (event: MouseEvent, control: Element | null) => {
    const timeSinceLastTap = event.timeStamp - lastTapTime;
    const isRepeatedToggle = timeSinceLastTap < MIN_VISIBLE_TIME && isSameToggle(control, lastControl);
    if (isRepeatedToggle) return true;
    if (!isNearLastTap(event) || isSameControl(control, lastControl)) return false;
    const isInSamePicker = lastControl?.matches(PICKER_ROWS) && lastControl.parentElement === control?.parentElement;
    if (isInSamePicker) return timeSinceLastTap < DOUBLE_TAP_TIME;
    return event.timeStamp - visibleSince < MIN_VISIBLE_TIME;
  };

  const saveTap = (event: MouseEvent, control: Element | null) => {
    // If the last tap has removed the control, a further tap at its position still counts as a tap on this control.
    const isOnRemovedControl = !control && isNearLastTap(event);
    if (!isOnRemovedControl) lastControl = control;
    x = event.clientX;
    y = event.clientY;
    lastTapHandled = performance.now();
    lastTapTime = event.timeStamp;
    visibleControl = control;
    visibleSince = -Infinity;
    clearInterval(checkTimer);
    checkTimer = setInterval(checkControl, CHECK_INTERVAL);
  };

  const onClick = (event: MouseEvent) => {
    const isKeyboardClick = event.detail === 0;
    // The screen reader of Android sets `buttons`.
    const isScreenReaderClick = event.buttons !== 0;
    // A click on a label causes a second click event, which is not a tap.
    const isTap = isPointer && !isKeyboardClick && !isScreenReaderClick;
    if (!isTap) return;
    isPointer = false;
    checkControl();
    const control = getControlAt(event.clientX, event.clientY);
    if (isAccidentalTap(event, control)) {
      event.preventDefault();
      event.stopImmediatePropagation();
    } else {
      saveTap(event, control);
    }
  };

  const onMousedown = (event: MouseEvent) => {
    // Prevents a double click from selecting text on the page that the first click has opened.
    const isDoubleClick = event.detail > 1;
    if (isDoubleClick && getControlAt(event.clientX, event.clientY) !== lastControl) event.preventDefault();
  };

  const listen = <K extends keyof WindowEventMap>(name: K, handler: (event: WindowEventMap[K]) => void) =>
    window.addEventListener(name, handler, { capture: true });
  listen('pointerdown', ({ width }) => {
    // Taps with the screen reader of iOS have the width 0 and are never ignored.
    isPointer = width > 0;
  });
  listen('mousedown', onMousedown);
  // After scrolling, the user sees which control they tap, so the app must not ignore the tap.
  listen('pointercancel', resetPosition);
  listen('wheel', resetPosition);
  listen('click', onClick);
}
