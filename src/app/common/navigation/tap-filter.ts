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
 * A press does what the person has seen. What has come under his finger since the last press, as something has opened,
 * closed or moved, takes none there for half a second. What the last press has hit counts every one; only what turns on
 * and off takes one in half a second, for fingers that tremble. On a wheel each tap is a step, but for the second one of a
 * double tap.
 */
export function ignoreAccidentalTaps(firstTap: MouseEvent) {
  let isPointer = false;
  let { clientX: x, clientY: y } = firstTap;
  /** When the last press was made, and when a busy phone got to it. */
  let lastTapTime = firstTap.timeStamp;
  let lastTapHandled = performance.now();
  let lastControl = (firstTap.target as Element).closest(CONTROLS);
  /** What is at that place now, and since when, if it has come after the press. */
  let visibleControl = lastControl;
  let visibleSince = -Infinity;

  const isNearLastTap = ({ clientX, clientY }: MouseEvent) => Math.hypot(clientX - x, clientY - y) < TAP_RADIUS;

  /** Makes every next tap count as one in another place. */
  const resetPosition = () => {
    x = -TAP_RADIUS;
  };

  /** Updates which control is at the position of the last tap, and since when. */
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
    // A tap on an empty place that had a control before still belongs to that control.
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
    // Clicks by key and the second click event of a label have no pointer. Android's screen reader reports a pressed button.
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
    // The second click of a double click would select text on a page that the first click has opened.
    const isDoubleClick = event.detail > 1;
    if (isDoubleClick && getControlAt(event.clientX, event.clientY) !== lastControl) event.preventDefault();
  };

  const listen = <K extends keyof WindowEventMap>(name: K, handler: (event: WindowEventMap[K]) => void) =>
    window.addEventListener(name, handler, { capture: true });
  listen('pointerdown', ({ width }) => {
    // Taps by the screen reader of the iPhone have no size.
    isPointer = width > 0;
  });
  listen('mousedown', onMousedown);
  // A user who scrolls sees which control moves under their finger.
  listen('pointercancel', resetPosition);
  listen('wheel', resetPosition);
  listen('click', onClick);
}
