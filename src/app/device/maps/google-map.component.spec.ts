/*
 * Plays one drag of the marker against fake Google classes. The `moved` output feeds `center`, as
 * a parent component would do, so a drop has to come back to the map as its new centre.
 */
import { TestBed } from '@angular/core/testing';
import { GoogleMapComponent } from './google-map.component';

const map = { addListener: vi.fn(), setCenter: vi.fn() };
const marker = { addListener: vi.fn(), setOptions: vi.fn() };
vi.mock('@googlemaps/js-api-loader', () => ({
  setOptions: vi.fn(),
  importLibrary: async () => ({
    Map: vi.fn(function () {
      // A constructor that returns an object replaces the new instance, so the test and the
      // component share this one.
      return map;
    }),
    Marker: vi.fn(function () {
      return marker;
    }),
  }),
}));

it('A Google map emits where the user drops the marker, and moves its centre there', async () => {
  const fixture = TestBed.createComponent(GoogleMapComponent);
  const showPosition = async (center: object) => {
    fixture.componentRef.setInput('center', center);
    await fixture.whenStable();
  };
  fixture.componentRef.setInput('zoom', 12);
  fixture.componentRef.setInput('movable', true);
  fixture.componentInstance.moved.subscribe(showPosition);
  fixture.autoDetectChanges();
  await showPosition({ latitude: 25.2, longitude: 55.3 });
  await vi.waitUntil(() => marker.setOptions.mock.lastCall);
  expect(marker.setOptions).toHaveBeenLastCalledWith({ position: { lat: 25.2, lng: 55.3 }, draggable: true });

  // The component adds its "dragend" listener after the one for "click", so the last call holds
  // the drag handler.
  const [, onDragEnd] = marker.addListener.mock.lastCall!;
  onDragEnd({ latLng: { lat: () => 25.21, lng: () => 55.31 } });
  await fixture.whenStable();
  expect(map.setCenter).toHaveBeenLastCalledWith({ lat: 25.21, lng: 55.31 });
});
