import { optionSet } from '../../../forms/choice-lists.service';
import {
  aboveFiles,
  Definition,
  files,
  inPreview,
  isStored,
  letters,
  picker,
  row,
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
      ...aboveFiles(),
      files('copyofthemutualagreement', 'forms.labels.copyOfTheMutualAgreement', { ...scans, disabled: inPreview }),
    ]),
  ];
};
