import { Component, computed, input, output, signal } from '@angular/core';
import { getAppLanguage } from '../../common/language.service';
import { DevicePosition } from '../position.service';
import { LONG_PRESS_DURATION } from './long-press';
import type { Point } from './places';

/** Distance in pixels by which an arrow key moves the map marker. */
const ARROW_KEY_DISTANCE = 12;
const ARROW_KEY_OFFSETS: Record<string, [x: number, y: number]> = {
  ArrowUp: [0, -ARROW_KEY_DISTANCE],
  ArrowDown: [0, ARROW_KEY_DISTANCE],
  ArrowLeft: [-ARROW_KEY_DISTANCE, 0],
  ArrowRight: [ARROW_KEY_DISTANCE, 0],
};

/** How far a finger may move during a long press, in pixels. */
const TOUCH_TOLERANCE = 10;

/** Whether two place names on the map would overlap. */
const overlaps = (one: PixelPosition, other: PixelPosition) =>
  Math.abs(one.x - other.x) < 110 && Math.abs(one.y - other.y) < 24;

/** Returns the first part of a place name: "Deira" for "Deira, Dubai". */
const getAreaName = (placeName: string) => placeName.split(/[,،]/)[0];

interface PixelPosition {
  x: number;
  y: number;
}

let mapCount = 0;

/**
 * A simple map without Google Maps. It shows the coast, main roads and known places, and a pattern instead of real
 * streets.
 */
@Component({
  selector: 'app-map-plane',
  host: { '(click)': 'tapHandler()?.()' },
  template: `
    @if (mapData()) {
      <svg class="plane" width="1" height="1" aria-hidden="true">
        <pattern
          [id]="streetPatternId"
          patternUnits="userSpaceOnUse"
          width="144"
          height="144"
          [attr.x]="streetPatternOrigin().x"
          [attr.y]="streetPatternOrigin().y"
        >
          <rect class="ground" width="144" height="144" />
          <rect class="park" x="78" y="12" width="52" height="28" rx="4" />
          <path class="street" d="M0 6h144M0 48h144M0 96h72M72 118h72M6 0v144M72 0v144M110 48v96M38 48v48" />
        </pattern>
        <path [attr.d]="coastPath()" [attr.fill]="'url(#' + streetPatternId + ')'" />
        @for (road of roadPaths(); track $index) {
          <path class="road" [attr.d]="road" />
        }
        @for (name of placeLabels(); track name.text) {
          <text dy="18" [attr.x]="name.x" [attr.y]="name.y">{{ name.text }}</text>
        }
      </svg>
    }
    <button
      type="button"
      [attr.aria-label]="markerName()"
      [class.movable]="movable()"
      [class.is-held]="activeDrag()"
      [disabled]="!movable() && !tapHandler()"
      [style.translate]="getMarkerDragOffset()"
      (pointerdown)="startMarkerDragOrLongPress($event)"
      (pointermove)="moveMarkerWithPointer($event)"
      (pointerup)="moveMarkerToDropPosition()"
      (pointercancel)="cancelMarkerDrag()"
      (touchmove)="activeDrag() && $event.preventDefault()"
      (contextmenu)="$event.preventDefault()"
      (keydown)="moveMarkerWithArrowKey($event)"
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
export class LocalMapComponent {
  readonly center = input.required<DevicePosition>();
  readonly zoom = input.required<number>();
  readonly markerName = input<string>();
  readonly movable = input.required<boolean>();
  readonly tapHandler = input<() => void>();
  readonly moved = output<DevicePosition>();
  readonly dragRejected = output();

  /** Data of the local map: coast, roads and places. Loaded on demand, because most users never open a map. */
  protected readonly mapData = signal<typeof import('./places') | undefined>(undefined);
  protected readonly streetPatternId = `velmo-streets-${mapCount++}`;

  /** The number of pixels for one degree of longitude (`x`) and latitude (`y`). */
  private readonly scale = computed(() => {
    // Online maps show the world with a width of 256 pixels at zoom 0, and double the width with each zoom level.
    const pixelsPerLongitude = (256 * 2 ** this.zoom()) / 360;
    // The vertical scale depends on the latitude, because a degree of longitude gets shorter towards the poles.
    const latitudeInRadians = (this.center().latitude * Math.PI) / 180;
    return { x: pixelsPerLongitude, y: pixelsPerLongitude / Math.cos(latitudeInRadians) };
  });

  /** Pixel position of the street pattern. It depends on the map centre, so that the streets move with the map. */
  protected readonly streetPatternOrigin = computed(() => this.toPixelPosition([55, 25]));
  protected readonly coastPath = computed(() => `${this.toSvgPath(this.mapData()!.land)}z`);
  protected readonly roadPaths = computed(() => this.mapData()!.roads.map((road) => this.toSvgPath(road)));
  protected readonly placeLabels = computed(() => {
    const labels = this.mapData()!.places.map((place) => ({
      ...this.toPixelPosition([place.longitude, place.latitude]),
      text: getAreaName(place[getAppLanguage()]),
    }));
    const visibleLabels = labels.filter(({ x, y }) => Math.abs(x) < 600 && Math.abs(y) < 200);
    return visibleLabels.filter((label, index) => {
      const earlierLabels = visibleLabels.slice(0, index);
      return !earlierLabels.some((earlier) => overlaps(earlier, label));
    });
  });

  /**
   * The current drag of the map marker: the pointer event that started the drag, and the distance from there in pixels.
   */
  protected readonly activeDrag = signal<{ from: PointerEvent; x: number; y: number } | undefined>(undefined);
  /** A touch on the map marker that can still become a long press. A long press starts the drag. */
  private pendingTouch?: { from: PointerEvent; longPressTimer: ReturnType<typeof setTimeout> };

  constructor() {
    import('./places').then(
      (chart) => this.mapData.set(chart),
      () => undefined,
    );
  }

  protected getMarkerDragOffset(): string {
    const { x, y } = this.activeDrag() ?? { x: 0, y: 0 };
    return `${x}px ${y}px`;
  }

  protected startMarkerDragOrLongPress(event: PointerEvent) {
    if (!this.movable()) return;
    if (event.pointerType === 'mouse') {
      // The marker then receives all mouse events of the drag, even if the pointer leaves the marker.
      (event.currentTarget as HTMLElement).setPointerCapture(event.pointerId);
      this.startMarkerDrag(event);
    } else {
      const longPressTimer = setTimeout(() => this.startMarkerDrag(event), LONG_PRESS_DURATION);
      this.pendingTouch = { from: event, longPressTimer };
    }
  }

  private startMarkerDrag(startEvent: PointerEvent) {
    this.pendingTouch = undefined;
    this.activeDrag.set({ from: startEvent, x: 0, y: 0 });
  }

  protected endMarkerDrag() {
    clearTimeout(this.pendingTouch?.longPressTimer);
    this.pendingTouch = undefined;
    this.activeDrag.set(undefined);
  }

  protected cancelMarkerDrag() {
    if (this.pendingTouch) this.dragRejected.emit();
    this.endMarkerDrag();
  }

  protected moveMarkerWithPointer(event: PointerEvent) {
    const touchStart = this.pendingTouch?.from;
    if (touchStart) {
      const distance = Math.hypot(event.x - touchStart.x, event.y - touchStart.y);
      // The finger has moved before the end of the long press, so the user scrolls the page.
      if (distance > TOUCH_TOLERANCE) this.cancelMarkerDrag();
    }
    const drag = this.activeDrag();
    if (drag) this.activeDrag.set({ ...drag, x: event.x - drag.from.x, y: event.y - drag.from.y });
  }

  protected moveMarkerToDropPosition() {
    const drag = this.activeDrag();
    this.endMarkerDrag();
    const isMoved = drag && (drag.x !== 0 || drag.y !== 0);
    if (isMoved) this.moveMarkerByPixels(drag.x, drag.y);
  }

  protected moveMarkerWithArrowKey(event: KeyboardEvent) {
    const offset = ARROW_KEY_OFFSETS[event.key];
    if (!offset || !this.movable()) return;
    event.preventDefault();
    this.moveMarkerByPixels(...offset);
  }

  private moveMarkerByPixels(x: number, y: number) {
    const { latitude, longitude } = this.center();
    const scale = this.scale();
    this.moved.emit({ latitude: latitude - y / scale.y, longitude: longitude + x / scale.x });
  }

  /** Converts a longitude and latitude to the distance from the map centre in pixels. */
  private toPixelPosition([longitude, latitude]: Point): PixelPosition {
    const center = this.center();
    const scale = this.scale();
    return { x: (longitude - center.longitude) * scale.x, y: (center.latitude - latitude) * scale.y };
  }

  /** Converts coordinates to an SVG path, such as "M0.0 5.2L10.0 7.5". */
  private toSvgPath(points: Point[]): string {
    const coordinates = points.map((point) => {
      const { x, y } = this.toPixelPosition(point);
      return `${x.toFixed(1)} ${y.toFixed(1)}`;
    });
    return `M${coordinates.join('L')}`;
  }
}
