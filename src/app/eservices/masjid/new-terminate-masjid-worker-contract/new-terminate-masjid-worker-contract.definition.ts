/*
 * Builds the form that ends a worker contract: one row with the shared donor and worker fields,
 * then a termination date within 50 years either side of today and a reason containing a letter.
 */
import { addYearsToNow } from '../../../forms/dates';
import { dateField, FormDefinition, isPreview, longText, mustContainLetter, row } from '../../../forms/form-definition';
import { donorFields, workerFields } from '../worker-contract/parties.definition';

export const definition = (): FormDefinition => [
  row(
    [
      ...donorFields(),
      ...workerFields(50),
      dateField('terminationDate', 'forms.labels.terminationDate', {
        minDate: addYearsToNow(-50),
        maxDate: addYearsToNow(50),
      }),
      longText('terminationReason', 'forms.labels.terminationReason', mustContainLetter),
    ],
    { disabled: isPreview, validators: ['checkTerminateAndJoinDate'] },
  ),
];
