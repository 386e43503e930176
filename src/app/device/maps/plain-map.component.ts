import { Component, computed, input, output, signal } from '@angular/core';
import { DevicePosition } from '../position.service';

/** Distance in pixels by which an arrow key moves the marker. */
const STEP = 12;
const ARROW_KEYS: Record<string, Offset> = {
  ArrowUp: { x: 0, y: -STEP },
  ArrowDown: { x: 0, y: STEP },
  ArrowLeft: { x: -STEP, y: 0 },
  ArrowRight: { x: STEP, y: 0 },
};

/** A distance in pixels. */
interface Offset {
  x: number;
  y: number;
}

/** A plain area with a marker. Replaces Google Maps if the app has no API key. */
@Component({
  selector: 'app-plain-map',
  template: `
    <button
      type="button"
      [attr.aria-label]="markerName()"
      [disabled]="!movable() && !tapHandler()"
      [style.translate]="dragOffset().x + 'px ' + dragOffset().y + 'px'"
      (click)="tapHandler()?.()"
      (keydown)="moveWithArrowKey($event)"
      (pointerdown)="startDrag($event)"
      (pointermove)="drag($event)"
      (pointerup)="dropMarker()"
      (pointercancel)="endDrag()"
    >
      <img src="assets/icons/map_marker.svg" alt="" draggable="false" />
    </button>
  `,
  styles: `
    :host {
      display: grid;
      place-items: center;
      background: var(--velmo-tint);
    }
    button {
      padding: 0;
      border: 0;
      background: none;
      touch-action: none;
    }
    img {
      display: block;
      width: 48px;
      height: 48px;
    }
  `,
})
export class PlainMapComponent {
  readonly center = input.required<DevicePosition>();
  readonly zoom = input.required<number>();
  readonly markerName = input<string>();
  readonly movable = input.required<boolean>();
  readonly tapHandler = input<() => void>();
  readonly moved = output<DevicePosition>();

  /** Where the user has started to drag the marker, relative to the screen. */
  private readonly dragStart = signal<Offset | undefined>(undefined);
  protected readonly dragOffset = signal<Offset>({ x: 0, y: 0 });

  /** Online maps show the world with a width of 256 pixels at zoom 0, and double the width with each zoom level. */
  private readonly degreesPerPixel = computed(() => 360 / (256 * 2 ** this.zoom()));

  protected startDrag({ target, pointerId, clientX, clientY }: PointerEvent) {
    if (!this.movable()) return;
    // The marker also receives the events while the pointer is outside.
    (target as Element).setPointerCapture(pointerId);
    this.dragStart.set({ x: clientX, y: clientY });
  }

  protected drag({ clientX, clientY }: PointerEvent) {
    const start = this.dragStart();
    if (start) this.dragOffset.set({ x: clientX - start.x, y: clientY - start.y });
  }

  protected endDrag() {
    this.dragStart.set(undefined);
    this.dragOffset.set({ x: 0, y: 0 });
  }

  protected moveWithArrowKey(event: KeyboardEvent) {
    const offset = ARROW_KEYS[event.key];
    if (!offset || !this.movable()) return;
    // Otherwise, the key would also scroll the page.
    event.preventDefault();
    this.moveMarker(offset);
  }

  protected dropMarker() {
    const offset = this.dragOffset();
    this.endDrag();
    const isTap = !offset.x && !offset.y;
    if (!isTap) this.moveMarker(offset);
  }

  /** Emits the position at the given distance from the current one. The map then shows it in its centre. */
  private moveMarker({ x, y }: Offset) {
    const { latitude, longitude } = this.center();
    const scale = this.degreesPerPixel();
    this.moved.emit({ latitude: latitude - y * scale, longitude: longitude + x * scale });
  }
}
