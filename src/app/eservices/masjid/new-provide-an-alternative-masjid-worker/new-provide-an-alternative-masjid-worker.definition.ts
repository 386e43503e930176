import { optionSet, records } from '../../../forms/choice-lists.service';
import { todayText } from '../../../forms/dates';
import {
  after,
  dateField,
  Definition,
  email,
  given,
  inPreview,
  letters,
  mobile,
  phone,
  picker,
  pickList,
  row,
  text,
} from '../../../forms/definition';

/** The back office takes three members of a new request with a capital, and gives and corrects them without. */
const definition = (job: string, telephone: string, address: string) => (): Definition => [
  row(
    [
      text('dateOfApplication', 'forms.labels.dateOfApplication', { ...given, now: todayText }),
      text('requesterName', 'forms.labels.requesterName', {
        ...given,
        hide: (_, { requesterName }) => !requesterName,
      }),
      text('coordinatorName', 'forms.labels.coordinatorName', given),
      phone('requesterMobileNumber', 'forms.labels.requesterMobileNumber', given),
      email('requesterEmail', 'forms.labels.requesterEmail', given),
      picker('requestType', 'forms.labels.requestType', { from: optionSet('Request Type') }),
      picker('category', 'forms.labels.category', { from: optionSet('Category') }),
      dateField('useStartDate', 'forms.labels.useStartDate'),
      dateField('useEndDate', 'forms.labels.useEndDate', { minDate: (_, { useStartDate }) => useStartDate }),
      picker('region', 'forms.labels.region', { from: records('qz_region') }),
      pickList('mosqueName', 'forms.labels.mosqueName', { search: true, ...after('region') }),
      text('employeeName', 'forms.labels.employeeName', letters),
      text(job, 'forms.labels.job', letters),
      mobile(telephone, 'forms.labels.mobileNumberEmployee'),
      email(address, 'forms.labels.emailEmployee'),
      picker('requesterType', 'forms.labels.companyClassification', { from: optionSet('Requester Type') }),
    ],
    { disabled: inPreview, validators: ['checkUseEndDate'] },
  ),
];

export const newDefinition = definition(
  'JobTitleEmployeeInMosque',
  'MobileNumberOfEmployeeInMosque',
  'EmailOfEmployeeInMosque',
);

export const storedDefinition = definition(
  'jobTitleEmployeeInMosque',
  'mobileNumberOfEmployeeInMosque',
  'emailOfEmployeeInMosque',
);
