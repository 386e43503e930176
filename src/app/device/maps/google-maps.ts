/// <reference types="google.maps" />
import { getAppLanguage } from '../../common/language.service';
import { settings } from '../../settings';

/** The colours of Google maps in the dark theme. */
export const darkMapStyle: google.maps.MapTypeStyle[] = [
  { elementType: 'geometry', stylers: [{ color: '#18282c' }] },
  { elementType: 'labels.text.fill', stylers: [{ color: '#b4c5c7' }] },
  { elementType: 'labels.text.stroke', stylers: [{ color: '#0f1a1d' }] },
  { featureType: 'road', elementType: 'geometry', stylers: [{ color: '#30464b' }] },
  { featureType: 'water', elementType: 'geometry', stylers: [{ color: '#113e45' }] },
];

/** Whether the app has an API key for Google Maps. Without a key, it shows a plain area instead of a map. */
export const hasMapKey = () => !!settings.mapKey;

type Libraries = google.maps.ImportLibraryMap;

let isConfigured = false;

/** Loads a library of Google Maps. The first call also sets the API key and the language. */
export async function loadMapLibrary<Name extends keyof Libraries>(name: Name): Promise<Libraries[Name]> {
  const { importLibrary, setOptions } = await import('@googlemaps/js-api-loader');
  // Google Maps accepts these options only once.
  if (!isConfigured) setOptions({ key: settings.mapKey, language: getAppLanguage(), region: 'AE' });
  isConfigured = true;
  return importLibrary(name);
}
