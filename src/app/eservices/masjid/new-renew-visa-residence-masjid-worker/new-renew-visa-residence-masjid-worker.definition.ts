import { optionSet } from '../../../forms/choice-lists.service';
import {
  Definition,
  files,
  hint,
  inPreview,
  isStored,
  letters,
  picker,
  row,
  rule,
  scans,
  text,
} from '../../../forms/definition';
import { donorFields, withoutAddress, workerFields } from '../worker-contract/parties.definition';

export const definition = (): Definition => {
  const [title, donor, ...details] = donorFields(withoutAddress);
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
        text('jobTitle', 'forms.labels.jobTitle', { ...letters, hide: isStored }),
      ],
      { disabled: inPreview },
    ),
    row([
      rule(),
      hint('forms.labels.maxFileSize'),
      files('copyofthemutualagreement', 'forms.labels.copyOfTheMutualAgreement', { ...scans, disabled: inPreview }),
    ]),
  ];
};
