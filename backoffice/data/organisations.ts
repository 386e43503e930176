/*
 * Builds the organisations of the public directory once, while the module loads, and exports them
 * as one flat list. Each call of createOrganisations turns the names of one type into records,
 * whose values come from the texts shared by that type, the English name and the position in the
 * list. Positions start again at zero in each call, so the same pattern of gaps returns for every
 * type. Logos pass through addPublishedFile in the same step, so importing the module already
 * makes those calls.
 */
import type { MemorizationCentersAndIslamicInstitutionsRecord } from '../../src/app/api/memorization-centers-and-islamic-institutions';
import type { RecordData } from '../result-data';
import { createStableId, t, type LocalizedText } from '../text';
import { addPublishedFile } from './published-files';
import { regions } from './mosques';
import { drawLogo } from './pictures';

interface Organisation {
  /**
   * The code stays beside the record, which has no such field; inside the record it only affects
   * the phone number and charityType.
   */
  type: number;
  name: LocalizedText;
  record: RecordData<MemorizationCentersAndIslamicInstitutionsRecord>;
}

/**
 * Chosen by position modulo five, so index 7 gets the colour of index 2.
 */
const colours = ['#175a63', '#3d7f88', '#0f444c', '#23395d', '#6b4a05'];
const charityTypes = [t('جمعية خيرية', 'Charity association'), t('مؤسسة خيرية', 'Charitable foundation')];

/**
 * Creates organisations of one type for the public directory. Some have no logo, e-mail address or region, so that
 * tests cover missing values.
 */
const createOrganisations = (
  type: number,
  activity: LocalizedText,
  description: LocalizedText,
  names: LocalizedText[],
): Organisation[] =>
  names.map((name, index) => {
    // Depends on the English name alone, so moving an organisation within its list keeps the input
    // of its id, while the values taken from the index change.
    const id = createStableId('organisation', name.en);
    // Joins the first three words: "Al Waha Charity Association" becomes "al-waha-charity". Names
    // that agree in these words would share a web address and a logo file name.
    const word = name.en
      .toLowerCase()
      .split(/[^a-z]+/)
      .slice(0, 3)
      .join('-');
    // Wraps round when there are more names than regions, and needs at least one region.
    const region = regions[index % regions.length];
    const address = `https://${word}.example`;
    // The first missing e-mail address is at index 3, the first missing logo at 5 and the first
    // missing region at 6, so a list needs seven names to show all three. The street address names
    // the region even where the region field is left out.
    return {
      type,
      name,
      record: {
        id,
        organizationName: name,
        // Every fourth organisation has two phone numbers in one field, as in the real data.
        phone: `04${2201000 + type - 266990000 + index * 37}${index % 4 === 1 ? ' / 050-1234567' : ''}`,
        email: index % 5 === 3 ? undefined : `info@${word}.example`,
        region: index % 7 === 6 ? undefined : region.label,
        address: t(`شارع ${12 + index}، ${region.label.ar}`, `Street ${12 + index}, ${region.label.en}`),
        descriptions: description,
        activityType: activity,
        charityType: type === 266990000 ? charityTypes[index % 2] : undefined,
        envoyNumber: index % 3 ? String(3 + index) : undefined,
        onlineURL: address,
        linkOfSpatialMap: `https://maps.example/?q=${region.coordinates.join()}`,
        facebookUrl: `https://facebook.example/${word}`,
        twitterUrl: index % 2 ? `twitter.example/${word}` : 'لا يوجد',
        youTubeUrl: index % 3 ? undefined : `https://youtube.example/${word}`,
        documents:
          index % 6 === 5
            ? []
            : [addPublishedFile('attachapicture', `${word}.svg`, drawLogo(colours[index % colours.length]))],
      },
    };
  });

/**
 * The English wording also feeds the id and, for short names, the web address, so changing it
 * changes both.
 */
const charity = (ar: string, en: string) => t(`جمعية ${ar} الخيرية`, `${en} Charity Association`);
const institute = (ar: string, en: string) => t(`مركز ${ar} الإسلامي`, `${en} Islamic Centre`);
const memorization = (ar: string, en: string) => t(`مركز ${ar} لتحفيظ القرآن`, `${en} Quran Memorization Centre`);

/**
 * Phone numbers differ across the lists, because the type adds 0, 1 or 2 and each position adds
 * 37: the second institute gets 2201000 + 1 + 37, or 042201038. In the last list each round
 * follows the order of regions, so the region in a name matches the one in its record.
 */
export const organisations = [
  ...createOrganisations(
    266990000,
    t('مساعدات اجتماعية', 'Social aid'),
    t(
      'تساعد الجمعية الأسر المتعففة والأيتام وطلبة العلم، وتجمع التبرعات بتصريح من الدائرة.',
      'The association helps families in need, orphans and students, and collects donations with the department’s permit.',
    ),
    [
      charity('الواحة', 'Al Waha'),
      charity('المرسى', 'Al Marsa'),
      charity('البر', 'Al Birr'),
      charity('الإحسان', 'Al Ihsan'),
      charity('سنابل الخير', 'Sanabel Al Khair'),
      charity('الفنار', 'Al Fanar'),
      charity('يد العون', 'Helping Hand'),
      charity('النخيل', 'Al Nakheel'),
      charity('الأمل', 'Al Amal'),
      charity('التلال', 'Al Tilal'),
      charity('الروابي', 'Al Rawabi'),
      charity('بيت العطاء', 'Bait Al Ataa'),
      charity('السدرة', 'Al Sidra'),
    ],
  ),
  ...createOrganisations(
    266990001,
    t('تعليم وثقافة إسلامية', 'Islamic education and culture'),
    t(
      'يقدم المركز دروساً في الفقه والسيرة، ودورات للمسلمين الجدد بعدة لغات.',
      'The centre teaches jurisprudence and the biography of the Prophet, and holds courses for new Muslims in several languages.',
    ),
    [
      institute('بيلفار', 'Pelvar'),
      institute('كوينبي', 'Quenby'),
      institute('أورفانديل', 'Orvandel'),
      institute('المنارة', 'Al Manara'),
      institute('الحكمة', 'Al Hikma'),
      institute('البيان', 'Al Bayan'),
      institute('المعرفة', 'Al Maarifa'),
      institute('الرسالة', 'Al Risala'),
    ],
  ),
  ...createOrganisations(
    266990002,
    t('تحفيظ القرآن الكريم', 'Quran memorization'),
    t(
      'حلقات لحفظ القرآن الكريم وتجويده للصغار والكبار، صباحاً ومساءً.',
      'Circles for children and adults who learn the Quran by heart and recite it, in the morning and in the evening.',
    ),
    [
      ...regions.map(({ label }) => memorization(`تولفان ${label.ar}`, `Tolvane ${label.en}`)),
      ...regions.map(({ label }) => memorization(`أجيال ${label.ar}`, `Ajyal ${label.en}`)),
      ...regions.map(({ label }) => memorization(`نور ${label.ar}`, `Noor ${label.en}`)),
    ],
  ),
];
