import { optionSet } from '../../../forms/option-lists.service';
import { attachmentsHeader, files, FormDefinition, hint, isPreview, picker, row } from '../../../forms/form-definition';
import { donorFields, workerFields } from '../worker-contract/parties.definition';

/** Document type of the contract, which the department prepares and the donor signs. */
export const CONTRACT = 'addnewcontractdocdocxxlsxlsxpdf';

export const definition = (): FormDefinition => [
  row(
    [
      ...donorFields(),
      ...workerFields(100),
      picker('requestType', 'forms.labels.residenceRenewalfor', { from: optionSet('Request type') }),
    ],
    { disabled: isPreview },
  ),
  row(
    [
      ...attachmentsHeader(),
      files('mosquesponsorshipdocument', 'forms.labels.mosqueSponsorshipDocument'),
      files('testresult', 'forms.labels.testResult'),
      files('administrativeinterviewsform', 'forms.labels.administrativeInterviewsForm'),
    ],
    { disabled: isPreview },
  ),
  row([
    hint('forms.labels.maxFileSize'),
    files(CONTRACT, 'forms.labels.addnewcontract', { hide: ({ completion }) => !completion }),
  ]),
];
