import { optionSet, records } from '../../../forms/option-lists.service';
import { formatShortDate } from '../../../forms/dates';
import {
  dateField,
  disabledUntilSelected,
  dropdown,
  email,
  FormDefinition,
  isPreview,
  mobile,
  mustContainLetter,
  phone,
  picker,
  prefilled,
  row,
  text,
} from '../../../forms/form-definition';

/**
 * Creates the form. The API uses different names for three fields in new and stored requests, so these names are
 * parameters.
 */
const createDefinition = (jobTitleKey: string, mobileNumberKey: string, emailKey: string) => (): FormDefinition => [
  row(
    [
      text('dateOfApplication', 'forms.labels.dateOfApplication', {
        ...prefilled,
        formatSubmissionTime: formatShortDate,
      }),
      text('requesterName', 'forms.labels.requesterName', {
        ...prefilled,
        hide: (_, { requesterName }) => !requesterName,
      }),
      text('coordinatorName', 'forms.labels.coordinatorName', prefilled),
      phone('requesterMobileNumber', 'forms.labels.requesterMobileNumber', prefilled),
      email('requesterEmail', 'forms.labels.requesterEmail', prefilled),
      picker('requestType', 'forms.labels.requestType', { from: optionSet('Request Type') }),
      picker('category', 'forms.labels.category', { from: optionSet('Category') }),
      dateField('useStartDate', 'forms.labels.useStartDate'),
      dateField('useEndDate', 'forms.labels.useEndDate', { minDate: (_, { useStartDate }) => useStartDate }),
      picker('region', 'forms.labels.region', { from: records('qz_region') }),
      dropdown('mosqueName', 'forms.labels.mosqueName', { search: true, ...disabledUntilSelected('region') }),
      text('employeeName', 'forms.labels.employeeName', mustContainLetter),
      text(jobTitleKey, 'forms.labels.job', mustContainLetter),
      mobile(mobileNumberKey, 'forms.labels.mobileNumberEmployee'),
      email(emailKey, 'forms.labels.emailEmployee'),
      picker('requesterType', 'forms.labels.companyClassification', { from: optionSet('Requester Type') }),
    ],
    { disabled: isPreview, validators: ['checkUseEndDate'] },
  ),
];

export const newDefinition = createDefinition(
  'JobTitleEmployeeInMosque',
  'MobileNumberOfEmployeeInMosque',
  'EmailOfEmployeeInMosque',
);

export const storedDefinition = createDefinition(
  'jobTitleEmployeeInMosque',
  'mobileNumberOfEmployeeInMosque',
  'emailOfEmployeeInMosque',
);
