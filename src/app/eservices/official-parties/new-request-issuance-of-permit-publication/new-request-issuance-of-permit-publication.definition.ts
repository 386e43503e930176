/*
 * Builds the form for a permit request as three rows: applicant and material data, the input
 * fields for an article, and the attachments. The entered article does not stay in these fields:
 * the button hands it to the `RowList` that the page passes in, and the same list decides whether
 * the heading is still shown. The `receivedByHand` checkbox then switches the last row between
 * uploading a copy and delivering a printed one. In a preview the first and last rows are locked,
 * while the article row disappears.
 */
import { optionSet } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  button,
  checkbox,
  Condition,
  count,
  divider,
  email,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  htmlText,
  isOptionSelected,
  isPreview,
  localLandline,
  mustContainLetter,
  phone,
  picker,
  row,
  section,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import type { RowList } from '../../request-form/row-list';

/**
 * Exported because the page compares `authorMaterialType` with the same code before it lets the
 * user add an article. The field for the other name and that check must use one value.
 */
export const OTHER_MATERIAL = 266990007;
const REJECTED = 266990002;

/**
 * Also spread into `rejectiondocument`, so an option added here reaches that file field as well as
 * the applicant data.
 */
const disabledField: FieldOptions = { disabled: true };
/**
 * Returns the checkbox value itself. While the box is untouched, a missing value is falsy, so the
 * upload field stays visible.
 */
const isDeliveredByHand: Condition = (_, { receivedByHand }) => receivedByHand;

/**
 * The keys must match those in `accountMapping` of the page, which fills in everything here except
 * `date`. The user cannot edit these fields, so `organization` is hidden if the account gives no
 * value for it.
 */
const applicantFields = (): FormField[] => [
  text('date', 'forms.labels.date', disabledField),
  text('applicant', 'forms.labels.applicant', disabledField),
  text('organization', 'forms.labels.organization', { ...disabledField, hide: (_, { organization }) => !organization }),
  phone('mobileNumber', 'forms.labels.mobileNumber', disabledField),
  email('email', 'forms.labels.email', disabledField),
  localLandline('homeNumber', 'forms.labels.homeNumber', disabledField),
];

const materialFields = (): FormField[] => [
  picker('requestType', 'forms.labels.requestType', { from: optionSet('Request type') }),
  picker('authorMaterialType', 'forms.labels.articleType', { from: optionSet('Article Type') }),
  text('authorOtherArticleType', 'forms.labels.otherArticleType', {
    ...mustContainLetter,
    ...visibleWhenSelected('authorMaterialType', OTHER_MATERIAL),
  }),
  text('placeOfPublicationEmirate', 'forms.labels.placeOfPublicationEmirate', mustContainLetter),
];

/** Columns of the article table. Maps each field key to the translation key of the column header. */
export const articleColumns = {
  articleTitle: 'forms.labels.articleTitle',
  author: 'forms.labels.author',
  detective: 'forms.labels.detective',
  authorPublisher: 'forms.labels.authorPublisher',
  language: 'forms.labels.language',
  yearOfPublication: 'forms.labels.yearOfPublication',
  measurement: 'forms.labels.measurement',
  numberOfPages: 'forms.labels.numberOfPages',
};

/**
 * The fields are made by `createInputFields` of the list, so the list can read and add what the
 * user enters.
 */
const articleFields = (articles: RowList): FormField => {
  // Takes the label from the column map, so a field and its table column share one text. The
  // `keyof` type rejects a key that has no column.
  const articleText = (key: keyof typeof articleColumns, validators: FieldOptions['validators']) =>
    text(key, articleColumns[key], { validators });
  return row(
    [
      divider(),
      // The heading asks the user to add an article.
      section('forms.labels.scientificArticle', { hide: () => articles.rows.length > 0 }),
      ...articles.createInputFields([
        articleText('articleTitle', mustContainLetter.validators),
        articleText('author', mustContainLetter.validators),
        articleText('detective', mustContainLetter.validators),
        articleText('authorPublisher', mustContainLetter.validators),
        picker('language', articleColumns.language, { from: optionSet('Language', 'qz_scientificarticle') }),
        articleText('yearOfPublication', ['enterAtLeastTwoLetter']),
        articleText('measurement', ['enterAtLeastTwoLetter']),
        count('numberOfPages', articleColumns.numberOfPages, {
          validators: ['numberOnlyValidation', 'checkIfNumberIsPositive'],
        }),
        button('addScientificArticle', 'forms.buttons.addScientificArticle.label', {
          // The arrow function keeps `articles` as `this`. Passing the method itself would lose
          // it.
          onClick: () => articles.addEnteredRow(),
        }),
      ]),
    ],
    { hide: isPreview },
  );
};

/** Creates the form. `getDeliveryNote` returns the text that explains where the user can deliver a printed copy. */
export const definition = (articles: RowList, getDeliveryNote: () => string): FormDefinition => [
  row([...applicantFields(), ...materialFields()], { disabled: isPreview }),
  articleFields(articles),
  row(
    [
      ...attachmentsHeader(),
      checkbox('receivedByHand', 'forms.labels.deliverByHand', { required: false, validators: [] }),
      htmlText(getDeliveryNote, { hide: (_, { receivedByHand }) => !receivedByHand }),
      files('copyofthequranorthescientificmaterial', 'forms.labels.copyofthequranorthescientificmaterial', {
        hide: isDeliveredByHand,
      }),
      files('rejectiondocument', 'forms.labels.rejectiondocument', {
        submitSeparately: true,
        ...disabledField,
        required: false,
        // Three conditions must hold together to show the document: delivery by hand, the rejected
        // status and a stored document. If one fails, the field is hidden. The `?.` covers a
        // request without any documents.
        hide: (_, { documents, receivedByHand, status }) =>
          !receivedByHand || !isOptionSelected(status, REJECTED) || !documents?.rejectiondocument,
      }),
    ],
    { disabled: isPreview },
  ),
];
