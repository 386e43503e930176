import { isMade, nationalities, optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  button,
  chosen,
  dateField,
  Definition,
  email,
  FieldOptions,
  files,
  FormField,
  inPreview,
  letters,
  phone,
  picker,
  pickList,
  row,
  rule,
  scans,
  section,
  text,
  when,
  whole,
} from '../../../forms/definition';
import { OTHER_COUNTRY } from '../../request-form/applicant';

/** What the certificate is for. */
export const purpose = { vehicles: 266990000, electricity: 266990001, bank: 266990002, employee: 266990003 };

/** The document that each purpose needs. */
const documentFor: Record<number, string> = {
  [purpose.vehicles]: 'carOwnership',
  [purpose.electricity]: 'electricityBill',
  [purpose.bank]: 'messageFromTheHeadOfTheAdministrationCenter',
  [purpose.employee]: 'passportVisaIdCard',
};

const whenFor = (choice: number | string) => when('requestType', choice);
const ofCompany: FieldOptions = { disabled: true, hide: ({ isCompany }) => !isCompany };
const twoSigns: FieldOptions = { validators: ['enterAtLeastTwoLetter'] };

const applicant = (): FormField[] => [
  text('centerName', 'forms.labels.centerName', { disabled: true }),
  email('email', 'forms.labels.email', { disabled: true }),
  phone('centerMobileNumber', 'forms.labels.centerMobileNumber', ofCompany),
  phone('applicantMobileNumber', 'forms.labels.applicantMobileNumber', { disabled: true }),
  text('licenseNumber', 'forms.labels.licenseNumber', ofCompany),
  // some licences have no end
  dateField('licenseExpirationDate', 'forms.labels.licenseExpirationDate', {
    ...ofCompany,
    required: false,
    sent: whole,
  }),
];

const employee = (): FormField[] => {
  const shown = whenFor(purpose.employee);
  return [
    text('specify', 'forms.labels.company', { ...letters, ...shown }),
    text('employeename', 'forms.labels.employeeName', { ...letters, ...shown }),
    picker('employeeGender', 'forms.labels.employeeGender', { from: optionSet('Gender'), ...shown }),
    pickList('employeeNationality', 'forms.labels.employeeNationality', {
      from: nationalities,
      search: true,
      ...shown,
    }),
    text('otherEmployeeNationality', 'forms.labels.otherNationality', {
      ...letters,
      ...when('employeeNationality', OTHER_COUNTRY),
    }),
    text('employeePassportnumber', 'forms.labels.employeePassportnumber', { ...twoSigns, ...shown }),
    text('employeeYearOfStudyFrom', 'forms.labels.employeeYearOfStudyFrom', { ...twoSigns, ...shown }),
    text('employeeYearOfStudyTo', 'forms.labels.employeeYearOfStudyTo', { ...twoSigns, ...shown }),
  ];
};

const attachments = (): FormField[] =>
  Object.entries(documentFor).map(([choice, key]) =>
    files(key, `forms.labels.${key}`, { ...scans, ...whenFor(choice) }),
  );

const vehicle = (add: () => void): FormField =>
  row(
    [
      rule(),
      section('forms.labels.vehicle'),
      picker('vehicleType', 'forms.labels.vehicleType', { from: optionSet('vehicle type', 'qz_vehicle') }),
      text('vehicleNumber', 'forms.labels.vehicleNumber', twoSigns),
      button('addVehicle', 'forms.buttons.addVehicle.label', { onClick: add }),
    ],
    { hide: (state, { requestType }) => inPreview(state, {}) || !chosen(requestType, purpose.vehicles) },
  );

export const definition = (choosePurpose: (event: { value: unknown }) => void, addVehicle: () => void): Definition => [
  row(
    [
      pickList('requestType', 'forms.labels.requestType', {
        from: optionSet('Request Type'),
        disabled: ({ returnForCorrection }) => returnForCorrection,
        onChange: choosePurpose,
      }),
      ...applicant(),
      text('bankName', 'forms.labels.bankName', { ...letters, ...whenFor(purpose.bank) }),
      ...employee(),
      text('medicaleAccountNumber', 'forms.labels.medicaleAccountNumber', {
        ...twoSigns,
        ...whenFor(purpose.electricity),
      }),
    ],
    { disabled: inPreview },
  ),
  row([...aboveFiles(), ...attachments()], {
    disabled: inPreview,
    hide: (_, { requestType }) => !isMade(requestType),
  }),
  vehicle(addVehicle),
];
