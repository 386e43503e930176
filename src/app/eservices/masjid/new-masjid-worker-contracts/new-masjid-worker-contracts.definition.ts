import { optionSet } from '../../../forms/choice-lists.service';
import { aboveFiles, Definition, files, hint, inPreview, picker, row } from '../../../forms/definition';
import { donorFields, workerFields } from '../worker-contract/parties.definition';

/** The contract that the department prepares and the donor signs. */
export const CONTRACT = 'addnewcontractdocdocxxlsxlsxpdf';

export const definition = (): Definition => [
  row(
    [
      ...donorFields(),
      ...workerFields(100),
      picker('requestType', 'forms.labels.residenceRenewalfor', { from: optionSet('Request type') }),
    ],
    { disabled: inPreview },
  ),
  row(
    [
      ...aboveFiles(),
      files('mosquesponsorshipdocument', 'forms.labels.mosqueSponsorshipDocument'),
      files('testresult', 'forms.labels.testResult'),
      files('administrativeinterviewsform', 'forms.labels.administrativeInterviewsForm'),
    ],
    { disabled: inPreview },
  ),
  row([
    hint('forms.labels.maxFileSize'),
    files(CONTRACT, 'forms.labels.addnewcontract', { hide: ({ completion }) => !completion }),
  ]),
];
