import { inYears } from '../../../forms/dates';
import { dateField, Definition, inPreview, letters, longText, row } from '../../../forms/definition';
import { donorFields, withoutAddress, workerFields } from '../worker-contract/parties.definition';

export const definition = (): Definition => [
  row(
    [
      ...donorFields(withoutAddress),
      ...workerFields(50),
      dateField('terminationDate', 'forms.labels.terminationDate', { minDate: inYears(-50), maxDate: inYears(50) }),
      longText('terminationReason', 'forms.labels.terminationReason', letters),
    ],
    { disabled: inPreview, validators: ['checkTerminateAndJoinDate'] },
  ),
];
