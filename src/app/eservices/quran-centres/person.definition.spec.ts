import { FormField, FormState } from '../../forms/definition';
import { bodyOf } from '../request-form/request-data';
import { dateOfBirth, gender } from './person.definition';

it('sends the day of birth as the account has told it, also when that day begins elsewhere', () => {
  const told = { dateOfBirth: '1990-05-01T20:00:00.000Z' };
  expect(bodyOf([dateOfBirth()], told)).toEqual(told);
});

it.each<[string, boolean, FormState]>([
  ['the account tells nothing', true, { known: { date: '01/05/2026' } }],
  ['the account tells it', true, { known: { date: '01/05/2026', fullName: 'Amina', gender: 1 } }],
  ['the account tells only other things', false, { known: { date: '01/05/2026', fullName: 'Amina' } }],
  ['the form is about somebody else', false, { known: {}, forOther: true }],
])('locks the gender where %s: %s', (_, isLocked, formState) => {
  const disabled = gender().expressions!['props.disabled'] as (of: FormField) => boolean;
  expect(disabled({ model: {}, options: { formState } })).toBe(isLocked);
});
