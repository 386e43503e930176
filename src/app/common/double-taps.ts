/** Longest time between two quick taps, in milliseconds. */
const MAX_PAUSE = 500;
/** Largest distance between two taps at the same position, in pixels. */
const MAX_DISTANCE = 20;
/** Matches everything that reacts to a tap, also the rows of a picker and the backdrop of a modal. */
const CONTROLS = 'a, button, label, ion-backdrop, [role=slider] > *';
/**
 * Matches controls of which the user may want to tap several quickly: the rows of a picker, because each tap moves them, and
 * the back buttons, because each page has its own.
 */
const REPEATABLE_CONTROLS = '[role=slider] > *, app-header-with-backarrow ion-button';

/** Quick taps at the same position. */
interface TapSeries {
  /** The control that the first tap has hit. Undefined if it has hit none. */
  control?: Element;
  /** Position of the latest tap. */
  x: number;
  y: number;
  /** Time at which the finger has left the screen after the latest tap. */
  end: number;
  tapCount: number;
}

/**
 * Ignores quick taps at the same position that hit another control than the first tap. Otherwise, a double tap on "Confirm"
 * in a list would also hit "Cancel" in the form behind it.
 */
export function ignoreDoubleTaps(page: Document) {
  let series: TapSeries = { x: 0, y: 0, end: -Infinity, tapCount: 0 };
  /** Time at which a finger has touched the screen. Undefined if the next click comes from a mouse, a key or a label. */
  let touchStart: number | undefined;

  const onPointerDown = ({ pointerType, timeStamp }: PointerEvent) => {
    touchStart = pointerType === 'touch' ? timeStamp : undefined;
  };
  const onClick = (event: MouseEvent) => {
    if (touchStart === undefined) return;
    const { clientX: x, clientY: y, timeStamp: end } = event;
    const tappedControl = findControl(event);
    const isNear = Math.hypot(x - series.x, y - series.y) < MAX_DISTANCE;
    const isQuick = touchStart - series.end < MAX_PAUSE;
    // If the first tap has hit no control, the user may have missed it.
    const continuesSeries = isNear && isQuick && !!series.control;
    const { control, tapCount } = continuesSeries ? series : { control: tappedControl, tapCount: 0 };
    series = { control, x, y, end, tapCount: tapCount + 1 };
    touchStart = undefined;
    const isRepetition = series.tapCount > 2 && isRepeatable(control) && isRepeatable(tappedControl);
    if (tappedControl === control || isRepetition) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  page.addEventListener('pointerdown', onPointerDown, { capture: true });
  page.addEventListener('click', onClick, { capture: true });
}

/** Whether a control is the row of a picker or a back button. An Ionic button contains the tapped element. */
function isRepeatable(control?: Element): boolean {
  const root = control?.getRootNode();
  const element = root instanceof ShadowRoot ? root.host : control;
  return !!element?.matches(REPEATABLE_CONTROLS);
}

/** Returns the control that the user has tapped, if any. */
const findControl = (event: Event): Element | undefined =>
  event
    .composedPath()
    .filter((target) => target instanceof Element)
    .find((element) => element.matches(CONTROLS));
