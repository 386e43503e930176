/*
 * Describes the registration form for the competition: contact data, the participant, earlier
 * participation, centre, category and a copy of the ID. The page calls `definition` with different
 * text options for new and stored requests. It also passes a set of category IDs that it keeps
 * extending. The `hide` function of the subcategory reads this set whenever it runs, so an ID
 * added after the form was built still takes effect. Copying the set here would break that.
 */
import { hasValue, nationalities, optionSet, records } from '../../../forms/option-lists.service';
import { pastDateBounds } from '../../../forms/dates';
import {
  attachmentsHeader,
  dateField,
  documentsAndImages,
  dropdown,
  email,
  FieldOptions,
  files,
  FormDefinition,
  isPreview,
  mobile,
  phone,
  picker,
  prefilled,
  prefilledFromAccount,
  row,
  serializeUnchanged,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';

/**
 * Value of `previousCandidate` on which the list of branches depends. It must match the value in
 * the option set 'Previous Candidate'.
 */
const TOOK_PART = 266990001;

/**
 * Names of the record fields that hold the Arabic and the English name. Categories and
 * subcategories share them, whereas the centres have a single field `name` for both languages.
 */
const categoryNameFields = { ar: 'new_arabicname', en: 'new_englishname' };

/**
 * Creates the form. `textOptions` contains the validators for the text fields of new requests.
 * `categoriesWithoutSubcategories` contains the IDs of the competition categories that hide the field for the subcategory.
 */
export const definition = (
  textOptions: FieldOptions,
  categoriesWithoutSubcategories: ReadonlySet<string>,
): FormDefinition => [
  row(
    [
      email('email', 'forms.labels.email', prefilled),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        ...prefilled,
        serialize: serializeUnchanged,
      }),
      phone('parentMobileNumber', 'forms.labels.parentMobileNumber', prefilledFromAccount),
      text('requester', 'forms.labels.fullNameTriple', textOptions),
      dateField('dateOfBirth', 'forms.labels.dateOfBirth', pastDateBounds(18)),
      mobile('mobileNumber', 'forms.labels.mobileNumber'),
      text('region', 'forms.labels.region', textOptions),
      picker('previousCandidate', 'forms.labels.previousCandidate', { from: optionSet('Previous Candidate') }),
      dropdown('branchParticipatedIn', 'forms.labels.branchParticipatedIn', {
        from: optionSet('Branch Participated In'),
        search: true,
        multiple: true,
        ...visibleWhenSelected('previousCandidate', TOOK_PART),
      }),
      picker('centerName', 'forms.labels.centerName', { from: records('account', 'name', 'getEntityNameAndId') }),
      picker('competitionCategories', 'forms.labels.competitionCategories', {
        from: records('qz_competitioncategoriesregisterintolvane', categoryNameFields, 'getEntityNameAndId'),
      }),
      picker('competitionSubCategories', 'forms.labels.competitionSubCategories', {
        from: records('qz_competitionsubcategories', categoryNameFields, 'getEntityNameAndId'),
        // A submitted request can contain a subcategory that the back office has removed since.
        hide: (_, { competitionCategories, competitionSubCategories }) =>
          categoriesWithoutSubcategories.has(competitionCategories) && !hasValue(competitionSubCategories),
      }),
      ...attachmentsHeader(),
      files('copyofpassportoridcard', 'forms.labels.copyOfThePassportOrNationalIdentity', documentsAndImages),
    ],
    { disabled: isPreview },
  ),
];
