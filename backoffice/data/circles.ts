/*
 * Builds sample circles from the shared regions, mosques and times: two for each gender in each
 * region. The place and time are computed from the indexes, so the same lists give the same
 * circles.
 */
import type { TolvaneCentersForQuranMemorizationItem } from '../../src/app/api/tolvane-centers-for-quran-memorization';
import type { RecordData } from '../result-data';
import { t, type LocalizedText, type Option } from '../text';
import { optionSets } from './options';
import { mosques, regions } from './mosques';

interface Circle {
  gender: number;
  time: Option['value'];
  searchTexts: LocalizedText[];
  record: RecordData<TolvaneCentersForQuranMemorizationItem>;
}

const times = optionSets['qz_workshop']['Memorization Time'];
const attendees = [t('ذكور', 'Males'), t('إناث', 'Females')];

/** The groups that meet in the Tolvane centres to memorize the Quran. `gender` is 1 for men and 2 for women. */
export const circles: Circle[] = [1, 2].flatMap((gender) =>
  regions.flatMap((region, row) =>
    [0, 1].map((column) => {
      // The remainder keeps the index within `times`, however many regions there are.
      const time = times[(row + column + gender) % times.length];
      const name = t(`مركز تولفان - ${region.label.ar}`, `Tolvane centre - ${region.label.en}`);
      // Each region skips 36 mosques. Row 1, column 0 and gender 2 give index 38, so the mosque
      // list must be long enough for the last region.
      const place = mosques[row * 36 + column + gender].label;
      return {
        gender,
        time: time.value,
        searchTexts: [name, place],
        record: {
          id: gender * 100 + row * 2 + column,
          centerName: name,
          memorizationTime: time,
          location: place,
          region,
          attendeesGender: { value: gender, label: attendees[gender - 1] },
        },
      };
    }),
  ),
);
