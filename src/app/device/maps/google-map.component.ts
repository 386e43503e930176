import { Component, effect, ElementRef, inject, Injector, input, output } from '@angular/core';
import { DevicePosition } from '../position.service';
import { darkMapStyle, loadMapLibrary } from './google-maps';

/**
 * A Google map with a marker in its centre. The component stops touch events, because they would also drag the sheet
 * modal that contains the map.
 */
@Component({
  selector: 'app-google-map',
  host: { '(touchstart)': '$event.stopPropagation()', '(mousedown)': '$event.stopPropagation()' },
  template: '',
})
export class GoogleMapComponent {
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  private readonly injector = inject(Injector);

  readonly center = input.required<DevicePosition>();
  readonly zoom = input.required<number>();
  readonly markerName = input<string>();
  readonly movable = input.required<boolean>();
  readonly tapHandler = input<() => void>();
  readonly moved = output<DevicePosition>();

  constructor() {
    // The map stays empty if Google Maps cannot be loaded.
    this.createMap().catch(() => undefined);
  }

  /** Creates a map with a marker. The user can tap the map, or move the marker to another position. */
  private async createMap() {
    const { Map } = await loadMapLibrary('maps');
    const { Marker } = await loadMapLibrary('marker');
    const isDarkTheme = document.body.classList.contains('blackTheme');
    const map = new Map(this.element, {
      zoom: this.zoom(),
      disableDefaultUI: true,
      zoomControl: true,
      styles: isDarkTheme ? darkMapStyle : [],
    });
    const marker = new Marker({ map, title: this.markerName(), icon: 'assets/icons/map_marker.svg' });
    map.addListener('click', () => this.tapHandler()?.());
    marker.addListener('click', () => this.tapHandler()?.());
    marker.addListener('dragend', ({ latLng }: google.maps.MapMouseEvent) =>
      this.moved.emit({ latitude: latLng!.lat(), longitude: latLng!.lng() }),
    );
    // Sets the position of the marker now, and again when the inputs of this component change.
    effect(() => this.updateMarker(map, marker), { injector: this.injector });
  }

  /** Shows the marker in the centre of the map, and lets the user drag it if it is movable. */
  private updateMarker(map: google.maps.Map, marker: google.maps.Marker) {
    const { latitude, longitude } = this.center();
    const position = { lat: latitude, lng: longitude };
    map.setCenter(position);
    marker.setOptions({ position, draggable: this.movable() });
  }
}
