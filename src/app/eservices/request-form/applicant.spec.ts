import { AccountOrContactInfo, ContactInfo } from '../../api/auth';
import { createUaeDate } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { getAge, getOrganisationName, getSenderAccount } from './applicant';

it('counts the years from the moment that the account tells, a day alone from its beginning', () => {
  const common = { calculateAge: CommonService.prototype.calculateAge } as CommonService;
  const ageAt = (now: Date, told: string) => {
    vi.useFakeTimers({ now });
    return getAge(ContactInfo.fromJS({ dateOfBirth: told }).dateOfBirth!, common);
  };
  // after eighteen years with four leap days half a day is missing
  for (const [hour, age] of [
    [11, 17],
    [12, 18],
  ]) {
    expect(ageAt(createUaeDate(2024, 0, 1, hour), '2006-01-01T00:00:00')).toBe(age);
    expect(ageAt(createUaeDate(2024, 0, 1, hour + 8), '2006-01-01T08:00:00')).toBe(age);
  }
  vi.useRealTimers();
});

it.each([
  ['Noor', 'Noor-', 266990002, 'Noor'],
  ['Al-Noor', 'Al-Noor', 266990002, 'Al-Noor'],
  ['Quran Centre', 'Al-Noor', 266990002, 'Quran Centre'],
  ['Al-Marsa', 'Al-Marsa-IT-Support', 266990003, 'Al-Marsa-IT-Support'],
  ['Karsa Authority', 'Al-Marsa-Finance', 266990003, 'Karsa Authority-Finance'],
])('calls %s, registered as %s, by its name of today', (name, department, value, expected) => {
  expect(getOrganisationName({ name, department, organizationType: new OptionItem({ value }) })).toBe(expected);
});

it('knows the sender of a ticket by its contact', () => {
  const { loggedInUser } = getSenderAccount(new AccountOrContactInfo(), { contact: { value: 'x', label: 'Laila' } });
  expect(loggedInUser?.firstName).toBe('Laila');
});
