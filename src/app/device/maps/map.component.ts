import { Component, computed, input, output } from '@angular/core';
import { DevicePosition } from '../position.service';
import { GoogleMapComponent } from './google-map.component';
import { usesMapService } from './google-maps';
import { MapPlaneComponent } from './map-plane.component';

export interface MapMarker extends DevicePosition {
  title?: string;
}

/** A map, 300 pixels high, with a marker in its centre unless it is given others. */
@Component({
  selector: 'app-map',
  imports: [GoogleMapComponent, MapPlaneComponent],
  template: `
    @if (service) {
      <app-google-map
        [center]="center()"
        [zoom]="zoom()"
        [markers]="shown()"
        [movable]="movable()"
        (moved)="moved.emit($event)"
        (tapped)="tapped.emit()"
      />
    } @else {
      <app-map-plane
        [center]="center()"
        [zoom]="zoom()"
        [markers]="shown()"
        [movable]="movable()"
        (moved)="moved.emit($event)"
        (click)="tapped.emit()"
      />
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
  readonly tapped = output();

  protected readonly service = usesMapService();
  protected readonly shown = computed(() => this.markers() ?? [{ ...this.center(), title: this.markerName() }]);
}
