/*
 * Supplies the sample data of the field gallery: a form definition, the options of its choice
 * fields and a model with values. The field name links the three, so `country` is the name of a
 * dropdown, a key of the options and a property of the model. Renaming a field means changing it
 * in each place. The definition and the model come from functions, so each call returns a new
 * object, whereas the options are created once and shared.
 */
import { OptionItem } from '../app/api/shared';
import * as form from '../app/forms/form-definition';

/** Creates a form that contains every type of field. */
export const createFields = (): form.FormDefinition => [
  form.row(
    [
      form.section('forms.labels.firstPartyData'),
      form.text('name', 'forms.labels.name', { validators: ['enterAtLeastOneLetter'] }),
      form.email('email', 'forms.labels.email'),
      form.mobile('mobile', 'forms.labels.mobileNumber'),
      form.landline('landline', 'forms.labels.landLine'),
      form.digits('account', 'forms.labels.accountNumber'),
      form.amount('budget', 'forms.labels.annualBudget'),
      form.identityNumber('identity', 'forms.labels.idNumber'),
      form.password('password', 'forms.labels.password'),
      form.longText('question', 'forms.labels.question'),
      form.growingText('details', 'forms.labels.requestDescription'),

      form.section('forms.labels.workingTimes'),
      form.picker('period', 'forms.labels.workingPeriod'),
      form.dropdown('country', 'forms.labels.country', { search: true }),
      form.dropdown('days', 'forms.labels.workingDays', { multiple: true, triggerDailyEvent: true }),
      form.radios('source', 'forms.labels.gender'),
      form.dateField('date', 'forms.labels.date'),
      form.dateField('month', 'forms.labels.date', { displayFormat: 'MM/YYYY', pickerFormat: 'MMMM YYYY' }),
      form.timeField('time', 'forms.labels.Effectivetimefrom'),
      form.hijriDateField('hijri', 'forms.labels.dateOfSermon'),
      form.map('place', 'forms.labels.placeOfExecution'),
      form.checkbox('terms', 'forms.labels.licenseRegistrationTerms'),

      form.divider(),
      form.hint('forms.labels.maxFileSize'),
      form.files('papers', 'forms.labels.otherAttachments', { types: ['pdf', 'png', 'jpg'] }),
      form.files('passport', 'forms.labels.passportCopy', { expiry: true }),
      form.repeat('visitors', 'forms.labels.name', 4, [form.text('visitor', 'forms.labels.name')]),
    ],
    { disabled: (state) => state['locked'] },
  ),
  form.row([
    form.htmlText(() => '<p>A text that the page builds, with <b>markup</b>.</p>'),
    form.button('add', 'forms.buttons.addVehicle.label'),
  ]),
];

/**
 * Pairs labels and values by position, so both arrays need the same length and order. A label
 * without a counterpart would get the value `undefined`.
 */
const choices = (labels: string[], values: (string | number)[]) =>
  labels.map((label, index) => new OptionItem({ label, value: values[index] }));

/**
 * The keys are the names of fields in `createFields`. The countries form a long list for the
 * dropdown with search. Their labels count from 1 but their values from 0, so the entry at index
 * 33 is `Country 34` with the value 33.
 */
export const optionsByField: Record<string, OptionItem[]> = {
  period: choices(['Morning', 'Evening', 'Night'], [266990000, 266990001, 266990002]),
  source: choices(['First choice', 'Second choice'], ['1', '2']),
  days: choices(['Monday', 'Tuesday', 'Every day'], ['1', '2', '8']),
  country: Array.from({ length: 250 }, (_, index) => new OptionItem({ label: `Country ${index + 1}`, value: index })),
};

/**
 * The choice fields deliberately hold different kinds of values. `period` is a string although its
 * options have numbers, and `source` is a number although its options have strings. `country` and
 * `days` contain the option objects themselves, here `Country 34` and the pair Monday and Tuesday.
 * `date` and `month` share one timestamp, so they differ on the screen only by their formats. One
 * of the papers has a `guid` and the other has an empty one. Keep this variety when changing
 * values, because each kind shows another case of the form.
 */
export const createModel = (): form.Model => ({
  name: 'مريم خالد السويدي',
  email: 'maryam.khalid@example.com',
  mobile: '0501234567',
  landline: '0097141234567',
  account: '0123456789',
  budget: 12500,
  identity: '784-1987-1234567-1',
  password: 'Aa1!aaaa',
  question: 'One line\nand another one, which is much longer than the box is wide and has to be wrapped.',
  details: 'A sentence or two, which are longer than the box is wide: they are wrapped, and stay one line.',
  period: '266990001',
  country: optionsByField['country'][33],
  days: optionsByField['days'].slice(0, 2),
  source: 2,
  date: '2026-12-24T08:00:00.000Z',
  month: '2026-12-24T08:00:00.000Z',
  time: '2026-12-24T10:30:00.000Z',
  hijri: { year: 1448, month: 9, day: 1 },
  place: { lat: 25.204, long: 55.243, address: 'Jumeirah, Dubai' },
  papers: [
    { name: 'هوية مقدم الطلب.pdf', guid: '1', downloadUrl: '1', uploaded: false },
    { name: 'family-book-scan-2026.pdf', guid: '', downloadUrl: '', uploaded: false },
  ],
  passport: [
    { name: 'passport.pdf', guid: '2', downloadUrl: '2', uploaded: false, expDate: '2030-12-24T08:00:00.000Z' },
  ],
  terms: true,
  visitors: [{ visitor: 'Maryam' }, { visitor: 'Khalid' }],
});
