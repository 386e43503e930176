import {
  afterNextRender,
  Component,
  DestroyRef,
  inject,
  input,
  inputBinding,
  output,
  outputBinding,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { DevicePosition } from '../position.service';
import type { GoogleMapComponent } from './google-map.component';
import { usesGoogleMaps } from './google-maps';
import type { LocalMapComponent } from './local-map.component';

/** A map with a marker in its centre. */
@Component({
  selector: 'app-map',
  template: '<ng-container #map />',
  styles: `
    :host {
      display: grid;
      overflow: hidden;
      height: 300px;
      border: 1px solid var(--velmo-line);
      border-radius: var(--velmo-radius-sm);
    }
  `,
})
export class MapComponent {
  readonly center = input.required<DevicePosition>();
  readonly zoom = input(12);
  /** The accessible name of the marker. */
  readonly markerName = input<string>();
  /** Whether the user can move the marker. */
  readonly movable = input(false);
  readonly moved = output<DevicePosition>();
  /** Emits when the user tries to drag the marker without a long press. */
  readonly dragRejected = output();
  /** The function that runs when the user taps the map or the marker. */
  readonly tapHandler = input<() => void>();

  private readonly destroyRef = inject(DestroyRef);
  private readonly container = viewChild.required('map', { read: ViewContainerRef });

  constructor() {
    afterNextRender(() => this.createMap());
  }

  /** Loads and displays a Google map, or a simple local map in a web browser without an API key. */
  private async createMap() {
    const map = usesGoogleMaps()
      ? (await import('./google-map.component')).GoogleMapComponent
      : (await import('./local-map.component')).LocalMapComponent;
    if (this.destroyRef.destroyed) return;
    this.container().createComponent<GoogleMapComponent | LocalMapComponent>(map, {
      bindings: [
        inputBinding('center', this.center),
        inputBinding('zoom', this.zoom),
        inputBinding('markerName', this.markerName),
        inputBinding('movable', this.movable),
        inputBinding('tapHandler', this.tapHandler),
        outputBinding<DevicePosition>('moved', (position) => this.moved.emit(position)),
        outputBinding('dragRejected', () => this.dragRejected.emit()),
      ],
    });
  }
}
