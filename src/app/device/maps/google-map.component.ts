import { Component, effect, ElementRef, inject, input, output, signal } from '@angular/core';
import { DevicePosition } from '../position.service';
import { darkMapStyle, loadMapLibrary } from './google-maps';
import { LONG_PRESS_DURATION } from './long-press';

const toLatLng = ({ latitude, longitude }: DevicePosition) => ({ lat: latitude, lng: longitude });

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
  readonly center = input.required<DevicePosition>();
  readonly zoom = input.required<number>();
  readonly markerName = input<string>();
  readonly movable = input.required<boolean>();
  readonly tapHandler = input<() => void>();
  readonly moved = output<DevicePosition>();
  readonly dragRejected = output();

  private readonly map = signal<google.maps.Map | undefined>(undefined);
  private droppedAt?: DevicePosition;
  private pointerDown?: PointerEvent;

  constructor() {
    const mapElement: HTMLElement = inject(ElementRef).nativeElement;
    mapElement.addEventListener('pointerdown', (event) => (this.pointerDown = event), { capture: true });
    // The map stays empty if Google Maps cannot be loaded.
    this.createMap(mapElement).catch(() => undefined);
    effect(() => {
      const center = this.center();
      const map = this.map();
      if (!map) return;
      const isDarkTheme = document.body.classList.contains('blackTheme');
      const options: google.maps.MapOptions = { center: toLatLng(center), styles: isDarkTheme ? darkMapStyle : [] };
      // The zoom level stays the same if the user has only moved the marker.
      const isNewPlace = center !== this.droppedAt;
      if (isNewPlace) options.zoom = this.zoom();
      map.setOptions(options);
    });
    effect((onCleanup) => {
      const map = this.map();
      if (!map) return;
      const marker = this.createMarker(map, toLatLng(this.center()));
      onCleanup(() => marker.setMap(null));
    });
  }

  private async createMap(mapElement: HTMLElement) {
    const { Map } = await loadMapLibrary('maps');
    // createMarker() needs this library.
    await loadMapLibrary('marker');
    const map = new Map(mapElement, { disableDefaultUI: true, zoomControl: true });
    map.addListener('click', () => this.tapHandler()?.());
    this.map.set(map);
  }

  private createMarker(map: google.maps.Map, position: google.maps.LatLngLiteral) {
    const marker = new google.maps.Marker({
      map,
      position,
      title: this.markerName(),
      icon: 'assets/icons/map_marker.svg',
      draggable: this.movable(),
    });
    const tapHandler = this.tapHandler();
    if (tapHandler) marker.addListener('click', tapHandler);
    this.addMarkerDragListeners(marker, position);
    return marker;
  }

  /** Moves the marker back to its position if the user has dragged it without a long press. */
  private addMarkerDragListeners(marker: google.maps.Marker, position: google.maps.LatLngLiteral) {
    let isDragAllowed = true;
    marker.addListener('dragstart', () => {
      isDragAllowed = this.isDragWithMouseOrLongPress();
    });
    marker.addListener('dragend', ({ latLng }: google.maps.MapMouseEvent) => {
      if (isDragAllowed) {
        this.emitMarkerPosition(latLng);
      } else {
        marker.setPosition(position);
        this.dragRejected.emit();
      }
    });
  }

  /** Whether the user drags with the mouse or after a long press. A shorter touch scrolls the page. */
  private isDragWithMouseOrLongPress(): boolean {
    const { pointerType, timeStamp } = this.pointerDown!;
    const isLongPress = performance.now() - timeStamp > LONG_PRESS_DURATION;
    return pointerType === 'mouse' || isLongPress;
  }

  private emitMarkerPosition(latLng: google.maps.LatLng | null) {
    if (!latLng) return;
    this.droppedAt = { latitude: latLng.lat(), longitude: latLng.lng() };
    this.moved.emit(this.droppedAt);
  }
}
