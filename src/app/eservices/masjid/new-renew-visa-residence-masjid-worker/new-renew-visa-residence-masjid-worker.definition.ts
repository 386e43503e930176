import { optionSet } from '../../../forms/option-lists.service';
import {
  attachmentsHeader,
  documentsAndImages,
  files,
  FormDefinition,
  isExistingRequest,
  isPreview,
  mustContainLetter,
  picker,
  row,
  text,
} from '../../../forms/form-definition';
import { donorFields, workerFields } from '../worker-contract/parties.definition';

export const definition = (): FormDefinition => {
  const [title, donor, ...details] = donorFields();
  return [
    row(
      [
        title,
        donor,
        picker('residenceRenewalfor', 'forms.labels.residenceRenewalfor', {
          disabled: true,
          from: optionSet('Residence Renewal for'),
        }),
        ...details,
        ...workerFields(100),
        text('jobTitle', 'forms.labels.jobTitle', { ...mustContainLetter, hide: isExistingRequest }),
      ],
      { disabled: isPreview },
    ),
    row([
      ...attachmentsHeader(),
      files('copyofthemutualagreement', 'forms.labels.copyOfTheMutualAgreement', {
        ...documentsAndImages,
        disabled: isPreview,
      }),
    ]),
  ];
};
