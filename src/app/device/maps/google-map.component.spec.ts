import { TestBed } from '@angular/core/testing';
import { settings } from '../../settings';
import { GoogleMapComponent } from './google-map.component';

const map = { addListener: vi.fn(), setOptions: vi.fn() };
const marker = { addListener: vi.fn(), setMap: vi.fn(), setPosition: vi.fn() };
vi.mock('@googlemaps/js-api-loader', () => ({
  setOptions: vi.fn(),
  importLibrary: async () => ({
    Map: class {
      constructor() {
        return map;
      }
    },
  }),
}));

it('A Google map keeps its zoom when the user moves the marker, but rejects a drag without a long press', async () => {
  settings.mapKey = 'key';
  vi.stubGlobal('google', {
    maps: {
      Marker: class {
        constructor() {
          return marker;
        }
      },
    },
  });
  const fixture = TestBed.createComponent(GoogleMapComponent);
  const set = (inputs: object) => Object.entries(inputs).forEach((input) => fixture.componentRef.setInput(...input));
  const center = { latitude: 25.2, longitude: 55.3 };
  set({ center, zoom: 12, movable: true });
  fixture.componentInstance.moved.subscribe((center) => set({ center }));
  fixture.autoDetectChanges();
  await vi.waitUntil(() => marker.addListener.mock.lastCall);
  expect(map.setOptions.mock.lastCall![0]).toMatchObject({ center: { lat: 25.2, lng: 55.3 }, zoom: 12 });

  const [, drop] = marker.addListener.mock.lastCall!;
  drop({ latLng: { lat: () => 25.21, lng: () => 55.31 } });
  await fixture.whenStable();
  expect(map.setOptions.mock.lastCall![0]).toEqual({ center: { lat: 25.21, lng: 55.31 }, styles: [] });

  set({ center });
  await fixture.whenStable();
  expect(map.setOptions.mock.lastCall![0]).toMatchObject({ zoom: 12 });

  // A short touch scrolls the page. It must not move the marker.
  const refused = vi.fn();
  fixture.componentInstance.dragRejected.subscribe(refused);
  const [[, start], [, end]] = marker.addListener.mock.calls.slice(-2);
  fixture.nativeElement.dispatchEvent(Object.assign(new Event('pointerdown'), { pointerType: 'touch' }));
  start();
  end({ latLng: { lat: () => 25.9, lng: () => 55.9 } });
  expect(marker.setPosition).toHaveBeenCalledWith({ lat: 25.2, lng: 55.3 });
  expect(refused).toHaveBeenCalledOnce();
  await fixture.whenStable();
  expect(map.setOptions.mock.lastCall![0]).toMatchObject({ center: { lat: 25.2, lng: 55.3 } });
});
