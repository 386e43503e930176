import type { TolvaneCentersForQuranMemorizationItem } from '../../src/app/api/tolvane-centers-for-quran-memorization';
import type { Entry } from '../call';
import { t, type Choice } from '../text';
import { optionSets } from './choices';
import { mosques, regions } from './mosques';

interface Circle {
  gender: number;
  time: Choice;
  entry: Entry<TolvaneCentersForQuranMemorizationItem>;
}

const times = optionSets['qz_workshop']['Memorization Time'];
const attendees = [t('ذكور', 'Males'), t('إناث', 'Females')];

/** The circles of the Tolvane centres; 1 stands for men, 2 for women. */
export const circles: Circle[] = [1, 2].flatMap((gender) =>
  regions.flatMap((region, row) =>
    [0, 1].map((column) => {
      const time = times[(row + column + gender) % times.length];
      return {
        gender,
        time,
        entry: {
          id: gender * 100 + row * 2 + column,
          centerName: t(`مركز تولفان - ${region.label.ar}`, `Tolvane centre - ${region.label.en}`),
          memorizationTime: time,
          location: mosques[row * 36 + column + gender].label,
          region,
          attendeesGender: { value: gender, label: attendees[gender - 1] },
        },
      };
    }),
  ),
);
