/** Milliseconds for which a control must be visible before it accepts a tap at the position of the last tap. */
const MIN_VISIBLE_TIME = 500;
/** Maximum time between the two taps of a double tap, in milliseconds. */
const DOUBLE_TAP_TIME = 300;
/** Maximum distance between two taps at the same position, in pixels. */
const TAP_RADIUS = 30;
/** Interval at which the app checks which control is at the position of the last tap, in milliseconds. */
const CHECK_INTERVAL = 100;
/** How long the app checks that position after a tap, in milliseconds. */
const CHECK_DURATION = 60_000;

/** Rows of a picker column. Each tap scrolls another row to the position of the finger. */
const PICKER_ROWS = 'app-wheel [role] > *';
const CONTROLS = `a, button, input, textarea, label, ion-toggle, .ion-activatable, ion-modal, ion-menu, ${PICKER_ROWS}`;

/** Controls with two states. An accidental second tap would undo the first one. */
const TOGGLES = 'label, ion-toggle, ion-accordion > ion-item, button[aria-expanded]';

/** Returns the control at a position on the screen. An Ionic component counts as one control. */
const getControlAt = (x: number, y: number) => document.elementFromPoint(x, y)?.closest(CONTROLS) ?? null;

/**
 * Returns a name for back buttons and pager buttons. The next page has the same button at the same position, and users
 * tap it several times in a row.
 */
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

/**
 * Ignores a tap on a control that has only just appeared at the position of the last tap, because the user meant the
 * control before it. Also ignores a quick second tap on a toggle. In a picker column, ignores only the second tap of a
 * double tap.
 */
export function ignoreAccidentalTaps(firstTap: MouseEvent) {
  let isPointer = false;
  let { clientX: x, clientY: y } = firstTap;
  let lastTapTime = firstTap.timeStamp;
  /** When the app has handled the last tap. On a busy phone, this is later than the tap. */
  let lastTapHandled = performance.now();
  let lastControl = (firstTap.target as Element).closest(CONTROLS);
  /** The control that is now at the position of the last tap. */
  let visibleControl = lastControl;
  /** Time at which `visibleControl` has appeared. -Infinity if it was already there at the last tap. */
  let visibleSince = -Infinity;

  const isNearLastTap = ({ clientX, clientY }: MouseEvent) => Math.hypot(clientX - x, clientY - y) < TAP_RADIUS;

  /** Clears the position of the last tap, so that the next tap is never near it. */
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
    // A tap on the empty position of a removed control still belongs to that control.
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
    // A key press and the second click event of a label follow no pointer event. Android's screen reader sets `buttons`.
    const isTap = isPointer && event.detail > 0 && event.buttons === 0;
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
    // The second click of a double click would select text on the page that the first click has opened.
    const isDoubleClick = event.detail > 1;
    if (isDoubleClick && getControlAt(event.clientX, event.clientY) !== lastControl) event.preventDefault();
  };

  const listen = <K extends keyof WindowEventMap>(name: K, handler: (event: WindowEventMap[K]) => void) =>
    window.addEventListener(name, handler, { capture: true });
  listen('pointerdown', ({ width }) => {
    // Taps with the screen reader of iOS have no width.
    isPointer = width > 0;
  });
  listen('mousedown', onMousedown);
  // A user who scrolls can see which control moves under their finger.
  listen('pointercancel', resetPosition);
  listen('wheel', resetPosition);
  listen('click', onClick);
}
