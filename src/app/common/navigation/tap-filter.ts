import { DOCUMENT, inject, Injectable } from '@angular/core';

/** So long something has to be in sight before it takes a press at the place of the last one. */
const SEEN = 500;
/** How far apart two presses at one place may be. */
const FINGER = 30;
/** How often the place is looked at, and after how long nobody waits there any more. */
const LOOK = 100;
const PATIENCE = 60_000;

const THINGS = 'a, button, input, textarea, label, .ion-activatable, ion-modal, ion-menu';
const NOWHERE = { x: -FINGER, y: -FINGER, time: 0 };

/**
 * A press does what the person has seen. What has come under his finger since the last press, as something has opened,
 * closed or moved, takes none there for half a second; what the last press has hit counts every one.
 */
@Injectable({ providedIn: 'root' })
export class TapFilter {
  private readonly document = inject(DOCUMENT);

  private isFinger = false;
  private last = NOWHERE;
  private hit?: Element | null;
  /** What is at the place of the last press now, and since when, if that is not what was there then. */
  private there?: Element | null;
  private since = -Infinity;
  private looks?: ReturnType<typeof setInterval>;

  start() {
    const listen = <K extends keyof DocumentEventMap>(name: K, act: (event: DocumentEventMap[K]) => void) =>
      this.document.addEventListener(name, act, { capture: true, passive: name === 'wheel' });
    // that of the iPhone's screen reader has no size
    listen('pointerdown', ({ width }) => (this.isFinger = width > 0));
    // whoever scrolls sees what he brings under his finger
    for (const name of ['pointercancel', 'wheel'] as const) listen(name, () => (this.last = NOWHERE));
    listen('click', (event) => this.press(event));
  }

  private press(event: MouseEvent) {
    const { clientX: x, clientY: y, timeStamp: time, detail, buttons } = event;
    // neither a key nor a label's second event; Android's screen reader still holds a button down
    if (!this.isFinger || !detail || buttons) return;
    this.isFinger = false;
    this.look();
    const { last, hit, since } = this;
    const thing = this.thingAt(x, y);
    if (thing !== hit && time - since < SEEN && Math.hypot(x - last.x, y - last.y) < FINGER) {
      event.preventDefault();
      return event.stopImmediatePropagation();
    }
    this.last = { x, y, time };
    this.hit = this.there = thing;
    this.since = -Infinity;
    clearInterval(this.looks);
    this.looks = setInterval(() => this.look(), LOOK);
  }

  private look() {
    const { x, y, time } = this.last;
    const now = performance.now();
    if (now - time > PATIENCE) clearInterval(this.looks);
    const there = this.thingAt(x, y);
    if (there !== this.there) this.since = now;
    this.there = there;
  }

  private thingAt(x: number, y: number) {
    return this.document.elementFromPoint(x, y)?.closest(THINGS);
  }
}
