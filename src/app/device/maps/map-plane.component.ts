/*
 * Draws a simple vector map around a fixed centre and lets the user move the marker in its middle
 * by mouse, long touch or arrow keys. Land, roads and names are turned into pixel offsets from the
 * centre through one shared scale, so a new centre or zoom redraws them together. A pointer goes
 * from waiting touch to held marker to drop, and a drop or arrow key turns the pixel offset back
 * into degrees and emits it. The component doesn't change its centre itself: the marker springs
 * back to the middle, and the parent has to pass the new position in.
 */
import { Component, computed, input, output, signal } from '@angular/core';
import { ownLanguage } from '../../common/language.service';
import { DevicePosition } from '../position.service';
import { HOLD } from './hold';
import type { Point } from './places';

/** How far an arrow key moves a marker, in pixels. */
const STEP = 12;
/**
 * Screen y grows downwards, so up is negative. The pairs are spread into `move` as its x and y.
 */
const ARROWS: Record<string, [x: number, y: number]> = {
  ArrowUp: [0, -STEP],
  ArrowDown: [0, STEP],
  ArrowLeft: [-STEP, 0],
  ArrowRight: [STEP, 0],
};

/** How far a finger may stray that rests on a marker, in pixels. */
const TREMBLING = 10;

/** Whether two names would stand on each other. */
const covers = (one: Place, other: Place) => Math.abs(one.x - other.x) < 110 && Math.abs(one.y - other.y) < 24;

/**
 * A label's anchor in pixels from the map centre, not in degrees.
 */
interface Place {
  x: number;
  y: number;
}

/**
 * SVG ids are shared by the whole document, so each instance needs its own number for its pattern
 * id.
 */
let planes = 0;

/** The app's own map: coast, roads, streets and the names of the known places around its centre. */
@Component({
  selector: 'app-map-plane',
  host: { '(click)': 'tap()?.()' },
  template: `
    @if (chart()) {
      <svg class="plane" width="1" height="1" aria-hidden="true">
        <pattern
          [id]="streets"
          patternUnits="userSpaceOnUse"
          width="144"
          height="144"
          [attr.x]="origin().x"
          [attr.y]="origin().y"
        >
          <rect class="ground" width="144" height="144" />
          <rect class="park" x="78" y="12" width="52" height="28" rx="4" />
          <path class="street" d="M0 6h144M0 48h144M0 96h72M72 118h72M6 0v144M72 0v144M110 48v96M38 48v48" />
        </pattern>
        <path [attr.d]="coast()" [attr.fill]="'url(#' + streets + ')'" />
        @for (road of highways(); track $index) {
          <path class="road" [attr.d]="road" />
        }
        @for (name of names(); track name.text) {
          <text dy="18" [attr.x]="name.x" [attr.y]="name.y">{{ name.text }}</text>
        }
      </svg>
    }
    <button
      type="button"
      [attr.aria-label]="markerName()"
      [class.movable]="movable()"
      [class.is-held]="held()"
      [disabled]="!movable() && !tap()"
      [style.translate]="shift()"
      (pointerdown)="grab($event)"
      (pointermove)="drag($event)"
      (pointerup)="drop()"
      (pointercancel)="refuse()"
      (touchmove)="held() && $event.preventDefault()"
      (contextmenu)="$event.preventDefault()"
      (keydown)="step($event)"
    >
      <svg viewBox="0 0 32 40" aria-hidden="true">
        <path class="pin" d="M16 1C7 1 1 7 1 15.500c0 9 10 15.500 15 23.500 5-8 15-14.500 15-23.500C31 7 25 1 16 1z" />
        <path class="door" d="M10 24v-8c0-4 3-6 6-9 3 3 6 5 6 9v8z" />
      </svg>
    </button>
  `,
  styles: `
    :host {
      position: relative;
      overflow: hidden;
      background: color-mix(in srgb, var(--velmo-header) 22%, var(--velmo-surface));
    }
    .plane {
      position: absolute;
      inset: 50% auto auto 50%;
      overflow: visible;
    }
    .ground {
      fill: var(--velmo-page);
    }
    .park {
      fill: var(--velmo-tint);
    }
    .street {
      fill: none;
      stroke: var(--velmo-line);
      stroke-width: 3;
    }
    .road {
      fill: none;
      stroke: var(--velmo-accent);
      stroke-linejoin: round;
      stroke-width: 5;
    }
    text {
      fill: var(--velmo-muted);
      font-size: var(--velmo-text-sm);
      paint-order: stroke;
      stroke: var(--velmo-page);
      stroke-width: 4;
      text-anchor: middle;
    }
    button {
      position: absolute;
      inset: calc(50% - 48px) auto auto calc(50% - 24px);
      width: 48px;
      height: 48px;
      padding: 0;
      border: 0;
      background: none;
    }
    .movable {
      cursor: grab;
    }
    button svg {
      display: block;
      height: 48px;
      margin: auto;
      transform-origin: bottom;
      transition: transform 150ms;
    }
    .is-held svg {
      transform: scale(1.3);
    }
    .pin {
      fill: var(--velmo-header);
      stroke: #ffffff;
    }
    .door {
      fill: #f7e9c9;
    }
  `,
})
export class MapPlaneComponent {
  readonly center = input.required<DevicePosition>();
  readonly zoom = input.required<number>();
  readonly markerName = input<string>();
  readonly movable = input.required<boolean>();
  /**
   * Runs for a click anywhere on the map, because clicks on the marker bubble up to the host.
   * Without it, a marker that can't be moved is disabled.
   */
  readonly tap = input<() => void>();
  readonly moved = output<DevicePosition>();
  /**
   * Emits when a touch strays or is cancelled before it has held the marker long enough.
   */
  readonly refused = output();

  /** It is fetched for the first map: most visits see none. */
  protected readonly chart = signal<typeof import('./places') | undefined>(undefined);
  protected readonly streets = `velmo-streets-${planes++}`;

  /** Pixels for a degree of longitude and of latitude. */
  private readonly scale = computed(() => {
    // The world is 256 pixels wide at zoom 0 and doubles with each level. At zoom 12 a degree of
    // longitude takes about 2913 pixels; at latitude 25, a degree of latitude takes 2913 /
    // cos(25°), about 3214.
    const x = (256 * 2 ** this.zoom()) / 360;
    return { x, y: x / Math.cos((this.center().latitude * Math.PI) / 180) };
  });

  /** Where the streets begin, so that they move with the land. */
  protected readonly origin = computed(() => this.place([55, 25]));
  protected readonly coast = computed(() => `${this.path(this.chart()!.land)}z`);
  protected readonly highways = computed(() => this.chart()!.roads.map((road) => this.path(road)));
  /**
   * Of two names that would overlap, the one earlier in the list stays. At zoom 12, "Al Karama"
   * lies about 17 pixels across and 22 down from "Bur Dubai", within 110 by 24, so it is dropped.
   * A dropped name still hides later ones that it would cover.
   */
  protected readonly names = computed(() =>
    this.chart()!
      .places.map(({ longitude, latitude, en, ar }) => ({
        ...this.place([longitude, latitude]),
        text: { en, ar }[ownLanguage()].split(/[,،]/)[0],
      }))
      .filter(({ x, y }) => Math.abs(x) < 600 && Math.abs(y) < 200)
      .filter((name, index, all) => !all.slice(0, index).some((other) => covers(other, name))),
  );

  /** Where the marker was taken up, and how far it has come, while somebody has it in hand. */
  protected readonly held = signal<{ from: PointerEvent; x: number; y: number } | undefined>(undefined);
  /** A finger that has touched the marker, and does not hold it yet. */
  private touch?: { from: PointerEvent; taking: ReturnType<typeof setTimeout> };

  constructor() {
    // If loading fails, `chart` stays undefined: the drawing is missing, but the marker still
    // works.
    import('./places').then(
      (chart) => this.chart.set(chart),
      () => undefined,
    );
  }

  protected shift(): string {
    const { x, y } = this.held() ?? { x: 0, y: 0 };
    return `${x}px ${y}px`;
  }

  protected grab(event: PointerEvent) {
    if (!this.movable()) return;
    // Ends the waiting state before the marker counts as held, so `touch` and `held` are never
    // both set.
    const take = () => {
      this.touch = undefined;
      this.held.set({ from: event, x: 0, y: 0 });
    };
    if (event.pointerType !== 'mouse') return void (this.touch = { from: event, taking: setTimeout(take, HOLD) });
    // Keeps the move and release events coming when the mouse leaves the button. Browsers capture
    // touch pointers by themselves.
    (event.currentTarget as HTMLElement).setPointerCapture(event.pointerId);
    take();
  }

  /**
   * Resets both states and stops the timer, which would otherwise pick the marker up after the
   * finger has gone.
   */
  protected leave() {
    clearTimeout(this.touch?.taking);
    this.touch = undefined;
    this.held.set(undefined);
  }

  protected refuse() {
    // Must come before `leave()`, which clears `touch`. If the marker is already held, a cancelled
    // pointer just puts it back, and nothing is emitted.
    if (this.touch) this.refused.emit();
    this.leave();
  }

  protected drag(event: PointerEvent) {
    const from = this.touch?.from;
    // A stray of 6 by 8 pixels is exactly 10 and still counts as resting; anything further gives
    // the touch up.
    if (from && Math.hypot(event.x - from.x, event.y - from.y) > TREMBLING) this.refuse();
    this.held.update((held) => held && { ...held, x: event.x - held.from.x, y: event.y - held.from.y });
  }

  protected drop() {
    // Read before `leave()` clears it. A release without movement, or before the hold time is
    // over, moves nothing.
    const held = this.held();
    this.leave();
    if (held && (held.x || held.y)) this.move(held.x, held.y);
  }

  protected step(event: KeyboardEvent) {
    const way = ARROWS[event.key];
    // Other keys return before `preventDefault()`, so Tab and Enter keep their usual effect.
    if (!way || !this.movable()) return;
    event.preventDefault();
    this.move(...way);
  }

  private move(x: number, y: number) {
    const { latitude, longitude } = this.center();
    const scale = this.scale();
    // Latitude grows upwards while y grows downwards, hence the minus. At zoom 12, 12 pixels to
    // the right add about 0.0041 degrees of longitude.
    this.moved.emit({ latitude: latitude - y / scale.y, longitude: longitude + x / scale.x });
  }

  /** A point in pixels from the centre. */
  private place([longitude, latitude]: Point) {
    // The inverse of `move`: both must use the same scale and signs, or a dropped marker would
    // miss the spot it was dropped on.
    const { center, scale } = { center: this.center(), scale: this.scale() };
    return { x: (longitude - center.longitude) * scale.x, y: (center.latitude - latitude) * scale.y };
  }

  /**
   * Builds SVG path data such as `M0.0 0.0L12.5 -3.0`. The path stays open, so `coast` adds the
   * closing `z`.
   */
  private path(points: Point[]): string {
    return `M${points
      .map((point) => this.place(point))
      .map(({ x, y }) => `${x.toFixed(1)} ${y.toFixed(1)}`)
      .join('L')}`;
  }
}
