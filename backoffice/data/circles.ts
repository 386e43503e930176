import type { TolvaneCentersForQuranMemorizationItem } from '../../src/app/api/tolvane-centers-for-quran-memorization';
import type { Entry } from '../entry';
import { t, type Choice, type Text } from '../text';
import { optionSets } from './choices';
import { mosques, regions } from './mosques';

interface Circle {
  gender: number;
  time: Choice['value'];
  texts: Text[];
  entry: Entry<TolvaneCentersForQuranMemorizationItem>;
}

const times = optionSets['qz_workshop']['Memorization Time'];
const attendees = [t('ذكور', 'Males'), t('إناث', 'Females')];

/** The circles of the Tolvane centres; 1 stands for men, 2 for women. */
export const circles: Circle[] = [1, 2].flatMap((gender) =>
  regions.flatMap((region, row) =>
    [0, 1].map((column) => {
      const time = times[(row + column + gender) % times.length];
      const name = t(`مركز تولفان - ${region.label.ar}`, `Tolvane centre - ${region.label.en}`);
      const place = mosques[row * 36 + column + gender].label;
      return {
        gender,
        time: time.value,
        texts: [name, place],
        entry: {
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
