import { serializeFormData } from '../request-form/request-data';
import { dateOfBirthField } from './person.definition';

it('the date of birth is submitted exactly as the account returns it, without a conversion to another time zone', () => {
  const accountValues = { dateOfBirth: '1990-05-01T20:00:00.000Z' };
  expect(serializeFormData([dateOfBirthField()], accountValues)).toEqual(accountValues);
});
