import { hasValue, nationalities, optionSet } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  button,
  dateField,
  divider,
  documentsAndImages,
  dropdown,
  email,
  FieldOptions,
  files,
  FormDefinition,
  FormField,
  isOptionSelected,
  isPreview,
  mustContainLetter,
  phone,
  picker,
  row,
  section,
  serializeUnchanged,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import type { RowList } from '../../request-form/row-list';
import { OTHER_COUNTRY } from '../../request-form/applicant';

/** Purposes of the certificate, with their codes in the back office. */
export const purpose = { vehicles: 266990000, electricity: 266990001, bank: 266990002, employee: 266990003 };

/** Type of the document that the user must attach, by the purpose of the certificate. */
const attachmentByPurpose: Record<number, string> = {
  [purpose.vehicles]: 'carOwnership',
  [purpose.electricity]: 'electricityBill',
  [purpose.bank]: 'messageFromTheHeadOfTheAdministrationCenter',
  [purpose.employee]: 'passportVisaIdCard',
};

const visibleForPurpose = (purposeId: number | string) => visibleWhenSelected('requestType', purposeId);
const visibleForCompany: FieldOptions = { disabled: true, hide: ({ isCompany }) => !isCompany };
const atLeastTwoCharacters: FieldOptions = { validators: ['enterAtLeastTwoLetter'] };

const applicantFields = (): FormField[] => [
  text('centerName', 'forms.labels.centerName', { disabled: true }),
  email('email', 'forms.labels.email', { disabled: true }),
  phone('centerMobileNumber', 'forms.labels.centerMobileNumber', visibleForCompany),
  phone('applicantMobileNumber', 'forms.labels.applicantMobileNumber', { disabled: true }),
  text('licenseNumber', 'forms.labels.licenseNumber', visibleForCompany),
  // The date is optional, because some licences do not expire.
  dateField('licenseExpirationDate', 'forms.labels.licenseExpirationDate', {
    ...visibleForCompany,
    required: false,
    serialize: serializeUnchanged,
  }),
];

const employeeFields = (): FormField[] => {
  const visibleForEmployee = visibleForPurpose(purpose.employee);
  return [
    text('specify', 'forms.labels.company', { ...mustContainLetter, ...visibleForEmployee }),
    text('employeename', 'forms.labels.employeeName', { ...mustContainLetter, ...visibleForEmployee }),
    picker('employeeGender', 'forms.labels.employeeGender', { from: optionSet('Gender'), ...visibleForEmployee }),
    dropdown('employeeNationality', 'forms.labels.employeeNationality', {
      from: nationalities,
      search: true,
      ...visibleForEmployee,
    }),
    text('otherEmployeeNationality', 'forms.labels.otherNationality', {
      ...mustContainLetter,
      ...visibleWhenSelected('employeeNationality', OTHER_COUNTRY),
    }),
    text('employeePassportnumber', 'forms.labels.employeePassportnumber', {
      ...atLeastTwoCharacters,
      ...visibleForEmployee,
    }),
    text('employeeYearOfStudyFrom', 'forms.labels.employeeYearOfStudyFrom', {
      ...atLeastTwoCharacters,
      ...visibleForEmployee,
    }),
    text('employeeYearOfStudyTo', 'forms.labels.employeeYearOfStudyTo', {
      ...atLeastTwoCharacters,
      ...visibleForEmployee,
    }),
  ];
};

const attachmentFields = (): FormField[] =>
  Object.entries(attachmentByPurpose).map(([purposeId, key]) =>
    files(key, `forms.labels.${key}`, { ...documentsAndImages, ...visibleForPurpose(purposeId) }),
  );

const vehicleFields = (vehicles: RowList): FormField =>
  row(
    [
      divider(),
      section('forms.labels.vehicle'),
      ...vehicles.createInputFields([
        picker('vehicleType', 'forms.labels.vehicleType', { from: optionSet('vehicle type', 'qz_vehicle') }),
        text('vehicleNumber', 'forms.labels.vehicleNumber', atLeastTwoCharacters),
        button('addVehicle', 'forms.buttons.addVehicle.label', { onClick: () => vehicles.addEnteredRow() }),
      ]),
    ],
    { hide: (state, { requestType }) => isPreview(state, {}) || !isOptionSelected(requestType, purpose.vehicles) },
  );

export const definition = (onPurposeChange: (event: { value: unknown }) => void, vehicles: RowList): FormDefinition => [
  row(
    [
      dropdown('requestType', 'forms.labels.requestType', {
        from: optionSet('Request Type'),
        disabled: ({ returnForCorrection }) => returnForCorrection,
        onChange: onPurposeChange,
      }),
      ...applicantFields(),
      text('bankName', 'forms.labels.bankName', { ...mustContainLetter, ...visibleForPurpose(purpose.bank) }),
      ...employeeFields(),
      text('medicaleAccountNumber', 'forms.labels.medicaleAccountNumber', {
        ...atLeastTwoCharacters,
        ...visibleForPurpose(purpose.electricity),
      }),
    ],
    { disabled: isPreview },
  ),
  row([...attachmentsHeader(), ...attachmentFields()], {
    disabled: isPreview,
    hide: (_, { requestType }) => !hasValue(requestType),
  }),
  vehicleFields(vehicles),
];
