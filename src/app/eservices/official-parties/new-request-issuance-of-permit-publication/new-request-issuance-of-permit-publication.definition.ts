import { optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  button,
  checkbox,
  chosen,
  Condition,
  count,
  Definition,
  email,
  FieldOptions,
  files,
  FormField,
  inPreview,
  letters,
  localLandline,
  note,
  phone,
  picker,
  row,
  rule,
  section,
  text,
  when,
} from '../../../forms/definition';

export const OTHER_MATERIAL = 266990007;
const REJECTED = 266990002;

const locked: FieldOptions = { disabled: true };
const byHand: Condition = (_, { receivedByHand }) => receivedByHand;

const applicant = (): FormField[] => [
  text('date', 'forms.labels.date', locked),
  text('applicant', 'forms.labels.applicant', locked),
  text('organization', 'forms.labels.organization', { ...locked, hide: (_, { organization }) => !organization }),
  phone('mobileNumber', 'forms.labels.mobileNumber', locked),
  email('email', 'forms.labels.email', locked),
  localLandline('homeNumber', 'forms.labels.homeNumber', locked),
];

const material = (): FormField[] => [
  picker('requestType', 'forms.labels.requestType', { from: optionSet('Request type') }),
  picker('authorMaterialType', 'forms.labels.articleType', { from: optionSet('Article Type') }),
  text('authorOtherArticleType', 'forms.labels.otherArticleType', {
    ...letters,
    ...when('authorMaterialType', OTHER_MATERIAL),
  }),
  text('placeOfPublicationEmirate', 'forms.labels.placeOfPublicationEmirate', letters),
];

/** What an article is described by, with the captions. */
export const article = {
  articleTitle: 'forms.labels.articleTitle',
  author: 'forms.labels.author',
  detective: 'forms.labels.detective',
  authorPublisher: 'forms.labels.authorPublisher',
  language: 'forms.labels.language',
  yearOfPublication: 'forms.labels.yearOfPublication',
  measurement: 'forms.labels.measurement',
  numberOfPages: 'forms.labels.numberOfPages',
};

const articleFields = (add: () => void): FormField => {
  const typed = (key: keyof typeof article, validators: FieldOptions['validators']) =>
    text(key, article[key], { validators });
  return row(
    [
      rule(),
      section('forms.labels.scientificArticle'),
      typed('articleTitle', letters.validators),
      typed('author', letters.validators),
      typed('detective', letters.validators),
      typed('authorPublisher', letters.validators),
      picker('language', article.language, { from: optionSet('Language', 'qz_scientificarticle') }),
      typed('yearOfPublication', ['enterAtLeastTwoLetter']),
      typed('measurement', ['enterAtLeastTwoLetter']),
      count('numberOfPages', article.numberOfPages, {
        validators: ['numberOnlyValidation', 'checkIfNumberIsPositive'],
      }),
      button('addScientificArticle', 'forms.buttons.addScientificArticle.label', { onClick: add }),
    ],
    { hide: inPreview },
  );
};

/** `delivery` tells where a copy is delivered by hand. */
export const definition = (addArticle: () => void, delivery: () => string): Definition => [
  row([...applicant(), ...material()], { disabled: inPreview }),
  articleFields(addArticle),
  row(
    [
      ...aboveFiles(),
      checkbox('receivedByHand', 'forms.labels.deliverByHand', { required: false, validators: [] }),
      note(delivery, { hide: (_, { receivedByHand }) => !receivedByHand }),
      files('copyofthequranorthescientificmaterial', 'forms.labels.copyofthequranorthescientificmaterial', {
        hide: byHand,
      }),
      files('rejectiondocument', 'forms.labels.rejectiondocument', {
        apart: true,
        ...locked,
        required: false,
        hide: (_, { documents, receivedByHand, status }) =>
          !receivedByHand || !chosen(status, REJECTED) || !documents?.rejectiondocument,
      }),
    ],
    { disabled: inPreview },
  ),
];
