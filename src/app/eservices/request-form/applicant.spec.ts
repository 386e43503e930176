/*
 * Pins down two helpers with fixed inputs: the age under a faked clock, and the organisation name
 * over a table of names, departments and types.
 */
import { ContactInfo } from '../../api/auth';
import { createUaeDate } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { getAge, getOrganisationName } from './applicant';

it('the age of a person counts from the day of birth, whatever the time of birth is', () => {
  // Borrows the real method from the prototype, so the age rule is tested without constructing the
  // service.
  const common = { calculateAge: CommonService.prototype.calculateAge } as CommonService;
  const getAgeAt = (now: Date, dateOfBirth: string) => {
    vi.useFakeTimers({ now });
    return getAge(ContactInfo.fromJS({ dateOfBirth }).dateOfBirth!, common);
  };
  // The app calculates with years of 365.25 days, so this eighteenth birthday starts at noon.
  for (const [hour, age] of [
    [11, 17],
    [12, 18],
  ]) {
    expect(getAgeAt(createUaeDate(2024, 0, 1, hour), '2006-01-01T00:00:00')).toBe(age);
    // Counted from 08:00, this birth would still give 17 at noon; only counting from midnight
    // gives 18.
    expect(getAgeAt(createUaeDate(2024, 0, 1, hour), '2006-01-01T08:00:00')).toBe(age);
  }
  vi.useRealTimers();
});

// "Al-Marsa-IT-Support" loses the whole prefix "Al-Marsa-", so "IT-Support" stays in one piece.
// "Al-Marsa-Finance" does not start with "Karsa Authority-", so its last part is used.
it.each([
  ['Noor', 'Noor-', 266990002, 'Noor'],
  ['Al-Noor', 'Al-Noor', 266990002, 'Al-Noor'],
  ['Quran Centre', 'Al-Noor', 266990002, 'Quran Centre'],
  ['Al-Marsa', 'Al-Marsa-IT-Support', 266990003, 'Al-Marsa-IT-Support'],
  ['Karsa Authority', 'Al-Marsa-Finance', 266990003, 'Karsa Authority-Finance'],
])(
  'the organisation %s with the department %s and the type %s has the name %s',
  (name, department, value, expected) => {
    expect(getOrganisationName({ name, department, organizationType: new OptionItem({ value }) })).toBe(expected);
  },
);
