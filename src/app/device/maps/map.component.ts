import {
  afterNextRender,
  Component,
  computed,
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
import { GoogleMapComponent } from './google-map.component';
import { usesMapService } from './google-maps';

export interface MapMarker extends DevicePosition {
  title?: string;
}

/** A map, 300 pixels high, with a marker in its centre unless it is given others. */
@Component({
  selector: 'app-map',
  imports: [GoogleMapComponent],
  template: `
    @if (service) {
      <app-google-map
        [center]="center()"
        [zoom]="zoom()"
        [markers]="shown()"
        [movable]="movable()"
        [tap]="tap()"
        (moved)="moved.emit($event)"
      />
    } @else {
      <ng-container #plane />
    }
  `,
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
  readonly markers = input<MapMarker[]>();
  /** The name of the marker in the centre, for those who do not see it. */
  readonly markerName = input<string>();
  /** Lets the user move the markers; `moved` tells where one was dropped. */
  readonly movable = input(false);
  readonly moved = output<DevicePosition>();
  /** What a tap does, on the map as on its marker. */
  readonly tap = input<() => void>();

  protected readonly service = usesMapService();
  protected readonly shown = computed(() => this.markers() ?? [{ ...this.center(), title: this.markerName() }]);
  private readonly destroyed = inject(DestroyRef);
  private readonly place = viewChild('plane', { read: ViewContainerRef });

  constructor() {
    afterNextRender(() => this.service || this.drawPlane());
  }

  /** The app's own map comes when it is seen: an app with a map service never needs it. */
  private async drawPlane() {
    const { MapPlaneComponent } = await import('./map-plane.component');
    if (this.destroyed.destroyed) return;
    this.place()?.createComponent(MapPlaneComponent, {
      bindings: [
        inputBinding('center', this.center),
        inputBinding('zoom', this.zoom),
        inputBinding('markers', this.shown),
        inputBinding('movable', this.movable),
        inputBinding('tap', this.tap),
        outputBinding<DevicePosition>('moved', (position) => this.moved.emit(position)),
      ],
    });
  }
}
