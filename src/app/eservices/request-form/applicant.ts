import { AccountOrContactInfo, ContactInfo, OrganizationInfo } from '../../api/auth';
import { noonOf } from '../../api/core/clock';
import { UserRole } from '../../common/auth/user-role';
import { CommonService } from '../../common/common.service';
import { chosen, Model } from '../../forms/definition';

/** The record of nationalities and countries that stands for all that are not listed. */
export const OTHER_COUNTRY = '9859732a-4b98-eb11-a2cc-00155d006f1c';

/** The person who applies: the account's own, or the one who is signed in for an organisation. */
export const applicantOf = (account: AccountOrContactInfo): ContactInfo | undefined =>
  account.contact ?? account.loggedInUser;

/** An organisation that tells all that it may, and of whoever acts for it nothing. */
export const ORGANISATION_ALONE = new AccountOrContactInfo({
  loggedInUser: new ContactInfo(),
  organization: new OrganizationInfo(
    Object.fromEntries(Object.keys(OrganizationInfo.members).map((key) => [key, key])),
  ),
});

/** What tells of a colleague's request: the organisation, and of the sender the record, which names him in one of several ways. */
export function senderOf(account: AccountOrContactInfo, record: Model): AccountOrContactInfo {
  const { email: emailAddress, idNumber, postOfficeBox } = record;
  const loggedInUser = new ContactInfo({
    firstName: record['fullName'] ?? record['questionerName'] ?? record['requerster'],
    mobileNumber: record['mobileNumber'] ?? record['phoneNumber'] ?? record['mobile'],
    emailAddress,
    idNumber,
    postOfficeBox,
  });
  return new AccountOrContactInfo({ ...account, emailAddress, loggedInUser });
}

export const fullName = ({ firstName, lastName }: ContactInfo): string => `${firstName ?? ''} ${lastName ?? ''}`.trim();

/**
 * An organisation as it applies. The registration has put the section of a governmental entity behind a hyphen and the name
 * that it had then; where others have no section, the hyphen may stand alone.
 */
export function entityName({
  name,
  department,
  organizationType,
}: Pick<OrganizationInfo, 'name' | 'department' | 'organizationType'> = {}): string | undefined {
  if (!name || !department) return name;
  let section = /-[^-]*$/.exec(department)?.[0] ?? '';
  if (`${department}-`.startsWith(`${name}-`)) section = department.slice(name.length);
  else if (!chosen(organizationType, UserRole.Governmental_Entity)) section = '';
  return section.length > 1 ? name + section : name;
}

/** The years that have passed since a birth. A day without an hour is held as its noon, but begins at midnight. */
export function ageOf(birth: Date | string, { calculateAge }: CommonService): number {
  const moment = new Date(birth);
  if (+moment === +noonOf(moment)) moment.setUTCHours(moment.getUTCHours() - 12);
  return calculateAge(moment);
}

export const birthOf = ({ dateOfBirth }: Pick<ContactInfo, 'dateOfBirth'>, commonService: CommonService) => ({
  dateOfBirth: dateOfBirth?.toISOString() ?? null,
  age: dateOfBirth && ageOf(dateOfBirth, commonService),
});
