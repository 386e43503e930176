import { Component, input, output } from '@angular/core';
import { DevicePosition } from '../position.service';
import { GoogleMapComponent } from './google-map.component';
import { hasMapKey } from './google-maps';
import { PlainMapComponent } from './plain-map.component';

/** A map with a marker in its centre. */
@Component({
  selector: 'app-map',
  imports: [GoogleMapComponent, PlainMapComponent],
  template: `
    @if (hasMapKey()) {
      @defer (on immediate) {
        <app-google-map
          [center]="center()"
          [zoom]="zoom()"
          [markerName]="markerName()"
          [movable]="movable()"
          [tapHandler]="tapHandler()"
          (moved)="moved.emit($event)"
        />
      }
    } @else {
      <app-plain-map
        [center]="center()"
        [zoom]="zoom()"
        [markerName]="markerName()"
        [movable]="movable()"
        [tapHandler]="tapHandler()"
        (moved)="moved.emit($event)"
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
  protected readonly hasMapKey = hasMapKey;

  readonly center = input.required<DevicePosition>();
  readonly zoom = input(12);
  /** The accessible name of the marker. */
  readonly markerName = input<string>();
  /** Whether the user can move the marker. */
  readonly movable = input(false);
  readonly moved = output<DevicePosition>();
  /** The function that runs when the user taps the marker or the map. */
  readonly tapHandler = input<() => void>();
}
