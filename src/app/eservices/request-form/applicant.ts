import { AccountOrContactInfo, ContactInfo, OrganizationInfo } from '../../api/auth';
import { noonOf } from '../../api/core/clock';
import { OptionItem } from '../../api/shared';
import { UserRole } from '../../common/auth/user-role';
import { CommonService } from '../../common/common.service';
import { nowText, todayText } from '../../forms/dates';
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
    firstName: record['fullName'] ?? record['questionerName'] ?? record['requerster'] ?? record['contact']?.label,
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

/** All that a form may take from an account, as its fields hold it: a choice is there as a whole and by its `value`. */
function toldBy(account: AccountOrContactInfo, commonService: CommonService) {
  const { emailAddress, contact, loggedInUser, organization } = account;
  const tell = (person?: ContactInfo, address?: string) =>
    person && {
      ...person,
      emailAddress: address || person.emailAddress,
      /** Some requests take the person's own first. */
      ownEmailAddress: person.emailAddress || address,
      fullName: fullName(person),
      ...birthOf(person, commonService),
    };
  const parties = { contact: tell(contact, emailAddress), loggedInUser: tell(loggedInUser) };
  return {
    emailAddress,
    ...parties,
    /** Whoever applies, for himself or for an organisation. */
    person: parties.contact ?? parties.loggedInUser,
    /** Its `fullName` names the section, too. */
    organization: organization && { ...organization, fullName: entityName(organization) },
    today: todayText(),
    now: nowText(),
  };
}

type Told = ReturnType<typeof toldBy>;
type Places<T> = {
  [K in keyof T & string]: NonNullable<T[K]> extends OptionItem ? K | `${K}.${keyof OptionItem & string}` : K;
}[keyof T & string];
type Party = 'contact' | 'loggedInUser' | 'person' | 'organization';

/** Where an account tells something: "person.fullName", or "contact.gender.value". */
type Place = Exclude<keyof Told, Party> | { [P in Party]: `${P}.${Places<NonNullable<Told[P]>>}` }[Party];

/** What an account fills in, by the keys of the fields. */
export type FilledIn = Record<string, Place>;

/** What is taken from somebody whom the account does not have is left out: an institute writes down who has converted. */
export function readAccount(places: FilledIn, account: AccountOrContactInfo, commonService: CommonService): Model {
  const told: Model = toldBy(account, commonService);
  const read = (place: string) => place.split('.').reduce<Model | undefined>((part, name) => part?.[name], told);
  const open = Object.entries(places).filter(([, place]) => !place.includes('.') || told[place.split('.')[0]]);
  return Object.fromEntries(open.map(([key, place]) => [key, read(place)]));
}
