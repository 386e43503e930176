import { createRequestBody } from '../request-form/request-data';
import { dateOfBirthField } from './person.definition';

it('sends the day of birth as the account has told it, also when that day begins elsewhere', () => {
  const told = { dateOfBirth: '1990-05-01T20:00:00.000Z' };
  expect(createRequestBody([dateOfBirthField()], told)).toEqual(told);
});
