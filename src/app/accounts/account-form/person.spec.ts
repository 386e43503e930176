/*
 * Checks the conversion of a person's form values to a request body.
 */
import { createUaeDate } from '../../api/core/uae-time';
import { toPersonRequestBody } from './person';

it('toPersonRequestBody() keeps the date of birth and replaces its time of day with noon', () => {
  // 01:30 in the UAE is still the previous day in UTC, so code that took the UTC date would fail
  // here.
  const person = { gender: { value: 1, label: 'Female' }, dateOfBirth: createUaeDate(1990, 4, 2, 1, 30).toISOString() };
  expect(toPersonRequestBody(person)).toEqual({ gender: 1, dateOfBirth: createUaeDate(1990, 4, 2) });
});
