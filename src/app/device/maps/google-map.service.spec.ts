/*
 * Checks, with a fake Google library, that suggestions without a place prediction are dropped and
 * the remaining one keeps its text as the address.
 */
import { settings } from '../../settings';
import { GoogleMapService } from './google-map.service';

const fetchAutocompleteSuggestions = vi.fn();
vi.mock('@googlemaps/js-api-loader', () => ({
  setOptions: vi.fn(),
  importLibrary: async () => ({ AutocompleteSuggestion: { fetchAutocompleteSuggestions } }),
}));

it('GoogleMapService leaves out suggestions without a place', async () => {
  settings.mapKey = 'key';
  const placePrediction = { text: { text: 'Deira, Dubai' } };
  // Covers both forms of a missing prediction, `null` and an absent property; only the third entry
  // may remain.
  fetchAutocompleteSuggestions.mockResolvedValue({ suggestions: [{ placePrediction: null }, {}, { placePrediction }] });
  const suggestions = await new GoogleMapService().loadPlaceSuggestions('Deira');
  expect(suggestions.map(({ address }) => address)).toEqual(['Deira, Dubai']);
});
