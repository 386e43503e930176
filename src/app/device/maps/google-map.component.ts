import { Component, effect, ElementRef, inject, input, output, signal } from '@angular/core';
import { DevicePosition } from '../position.service';
import { darkStyle, mapLibrary } from './google-maps';
import { HOLD } from './hold';

const toService = ({ latitude, longitude }: DevicePosition) => ({ lat: latitude, lng: longitude });

/** Whoever moves the map moves no sheet that holds it. */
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
  readonly tap = input<() => void>();
  readonly moved = output<DevicePosition>();
  readonly refused = output();

  private readonly map = signal<google.maps.Map | undefined>(undefined);
  private dropped?: DevicePosition;
  private press?: PointerEvent;

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    host.addEventListener('pointerdown', (press) => (this.press = press), { capture: true });
    // without the service the place of the map stays empty
    this.draw(host).catch(() => undefined);
    effect(() => {
      const center = this.center();
      this.map()?.setOptions({
        center: toService(center),
        // whoever drops a marker on a street stays in it
        ...(center !== this.dropped && { zoom: this.zoom() }),
        styles: document.body.classList.contains('blackTheme') ? darkStyle : [],
      });
    });
    effect((onCleanup) => {
      const map = this.map();
      if (!map) return;
      const marker = this.mark(map, toService(this.center()));
      onCleanup(() => marker.setMap(null));
    });
  }

  private async draw(host: HTMLElement) {
    const { Map } = await mapLibrary('maps');
    await mapLibrary('marker');
    const map = new Map(host, { disableDefaultUI: true, zoomControl: true });
    map.addListener('click', () => this.tap()?.());
    this.map.set(map);
  }

  private mark(map: google.maps.Map, position: google.maps.LatLngLiteral) {
    const marker = new google.maps.Marker({
      map,
      position,
      title: this.markerName(),
      icon: 'assets/icons/map_marker.svg',
      draggable: this.movable(),
    });
    const tap = this.tap();
    if (tap) marker.addListener('click', tap);
    let isHeld = true;
    marker.addListener('dragstart', () => {
      const { pointerType, timeStamp } = this.press!;
      isHeld = pointerType === 'mouse' || performance.now() - timeStamp > HOLD;
    });
    marker.addListener('dragend', ({ latLng }: google.maps.MapMouseEvent) => {
      if (!isHeld) {
        marker.setPosition(position);
        return this.refused.emit();
      }
      if (!latLng) return;
      this.dropped = { latitude: latLng.lat(), longitude: latLng.lng() };
      this.moved.emit(this.dropped);
    });
    return marker;
  }
}
