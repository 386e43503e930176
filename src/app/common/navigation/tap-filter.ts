/** So long something has to be in sight before it takes a press at the place of the last one. */
const SEEN = 500;
/** How far apart the two taps of a double tap may be. */
const DOUBLE = 300;
/** How far apart two presses at one place may be. */
const FINGER = 30;
/** How often the place is looked at, and after how long nobody waits there any more. */
const LOOK = 100;
const PATIENCE = 60_000;

/** The rows of a wheel, of which each tap brings another one under the finger. */
const ROWS = 'app-wheel [role] > *';
const THINGS = `a, button, input, textarea, label, ion-toggle, .ion-activatable, ion-modal, ion-menu, ${ROWS}`;

/** What turns on and off, or opens and closes. */
const SWITCHES = 'label, ion-toggle, ion-accordion > ion-item, button[aria-expanded]';

/** What can be pressed there; the kit's parts count as a whole. */
const thingAt = (x: number, y: number) => document.elementFromPoint(x, y)?.closest(THINGS) ?? null;

/** What stands at the same place on the next page, and takes every press: the way back, and the turns of a list. */
function lastingName(thing: Element | null) {
  if (thing?.querySelector(':scope > ion-icon[name="arrow-back"]')) return 'back';
  return thing?.matches(':is(app-pager, app-ramadan-pager) *') && thing.textContent;
}

const isSwitch = (one: Element | null, other: Element | null) => {
  const found = one?.closest(SWITCHES);
  return !!found && found === other?.closest(SWITCHES);
};

const areSame = (one: Element | null, other: Element | null) =>
  one === other || (!!lastingName(one) && lastingName(one) === lastingName(other));

/**
 * A press does what the person has seen. What has come under his finger since the last press, as something has opened,
 * closed or moved, takes none there for half a second. What the last press has hit counts every one; only what turns on
 * and off takes one in half a second, for fingers that tremble. On a wheel each tap is a step, but for the second one of a
 * double tap.
 */
export function filterTaps(first: MouseEvent) {
  let isFinger = false;
  let { clientX: x, clientY: y } = first;
  /** When the last press was made, and when a busy phone got to it. */
  let tapped = first.timeStamp;
  let pressed = performance.now();
  let hit = (first.target as Element).closest(THINGS);
  /** What is at that place now, and since when, if it has come after the press. */
  let there = hit;
  let since = -Infinity;

  const forget = () => (x = -FINGER);

  const look = () => {
    const now = performance.now();
    const thing = thingAt(x, y);
    if (thing !== there) since = now;
    there = thing;
    if (now - pressed < PATIENCE) return;
    clearInterval(looks);
    forget();
  };
  let looks = setInterval(look, LOOK);

  const press = (event: MouseEvent) => {
    const { clientX, clientY, detail, buttons, timeStamp } = event;
    // neither a key nor a label's second event; Android's screen reader still holds a button down
    if (!isFinger || !detail || buttons) return;
    isFinger = false;
    look();
    const thing = thingAt(clientX, clientY);
    const isNear = Math.hypot(clientX - x, clientY - y) < FINGER;
    const isStep = hit?.matches(ROWS) && hit.parentElement === thing?.parentElement;
    const isEarly = isStep ? timeStamp - tapped < DOUBLE : timeStamp - since < SEEN;
    const isTrembling = timeStamp - tapped < SEEN && isSwitch(thing, hit);
    if (isTrembling || (isNear && isEarly && !areSame(thing, hit))) {
      event.preventDefault();
      return event.stopImmediatePropagation();
    }
    // whoever has pressed where nothing stands yet still means what stood there
    if (thing || !isNear) hit = thing;
    [x, y, pressed, tapped] = [clientX, clientY, performance.now(), timeStamp];
    there = thing;
    since = -Infinity;
    clearInterval(looks);
    looks = setInterval(look, LOOK);
  };

  const listen = <K extends keyof WindowEventMap>(name: K, act: (event: WindowEventMap[K]) => void) =>
    window.addEventListener(name, act, { capture: true });
  // that of the iPhone's screen reader has no size
  listen('pointerdown', ({ width }) => (isFinger = width > 0));
  // the second press of a double click marks the text below it, and not that of the next page
  listen('mousedown', (event) => {
    if (event.detail > 1 && thingAt(event.clientX, event.clientY) !== hit) event.preventDefault();
  });
  // whoever scrolls sees what he brings under his finger
  for (const name of ['pointercancel', 'wheel'] as const) listen(name, forget);
  listen('click', press);
}
