/** So long something has to be in sight before it takes a press at the place of the last one. */
const SEEN = 500;
/** How far apart two presses at one place may be. */
const FINGER = 30;
/** How often the place is looked at, and after how long nobody waits there any more. */
const LOOK = 100;
const PATIENCE = 60_000;

const THINGS = 'a, button, input, textarea, label, .ion-activatable, ion-modal, ion-menu, app-wheel [role] > *';

/** What can be pressed there; the kit's parts count as a whole. */
const thingAt = (x: number, y: number) => document.elementFromPoint(x, y)?.closest(THINGS) ?? null;

/** The way back stands at the same place on every page, and takes every press there. */
const leadsBack = (thing: Element | null) => !!thing?.querySelector(':scope > ion-icon[name="arrow-back"]');

/**
 * A press does what the person has seen. What has come under his finger since the last press, as something has opened,
 * closed or moved, takes none there for half a second; what the last press has hit counts every one.
 */
export function filterTaps(first: MouseEvent) {
  let isFinger = false;
  let { clientX: x, clientY: y } = first;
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
    const { clientX, clientY, detail, buttons } = event;
    // neither a key nor a label's second event; Android's screen reader still holds a button down
    if (!isFinger || !detail || buttons) return;
    isFinger = false;
    look();
    const thing = thingAt(clientX, clientY);
    const isNear = Math.hypot(clientX - x, clientY - y) < FINGER;
    const isSame = thing === hit || (leadsBack(thing) && leadsBack(hit));
    if (isNear && !isSame && event.timeStamp - since < SEEN) {
      event.preventDefault();
      return event.stopImmediatePropagation();
    }
    [x, y, pressed] = [clientX, clientY, performance.now()];
    hit = there = thing;
    since = -Infinity;
    clearInterval(looks);
    looks = setInterval(look, LOOK);
  };

  const listen = <K extends keyof WindowEventMap>(name: K, act: (event: WindowEventMap[K]) => void) =>
    window.addEventListener(name, act, { capture: true });
  // that of the iPhone's screen reader has no size
  listen('pointerdown', ({ width }) => (isFinger = width > 0));
  // whoever scrolls sees what he brings under his finger
  for (const name of ['pointercancel', 'wheel'] as const) listen(name, forget);
  listen('click', press);
}
