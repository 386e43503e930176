import { AccountOrContactInfo, ContactInfo, OrganizationInfo } from '../../api/auth';
import { toUaeNoon } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { UserRole } from '../../common/auth/user-role';
import { CommonService } from '../../common/common.service';
import { formatCompactTime, formatShortDate } from '../../forms/dates';
import { isOptionSelected, Model } from '../../forms/form-definition';

/** The record of nationalities and countries that stands for all that are not listed. */
export const OTHER_COUNTRY = '9859732a-4b98-eb11-a2cc-00155d006f1c';

/** The person who applies: the account's own, or the one who is signed in for an organisation. */
export const getApplicant = (account: AccountOrContactInfo): ContactInfo | undefined =>
  account.contact ?? account.loggedInUser;

/** An organisation that tells all that it may, and of whoever acts for it nothing. */
export const ORGANISATION_ONLY = new AccountOrContactInfo({
  loggedInUser: new ContactInfo(),
  organization: new OrganizationInfo(
    Object.fromEntries(Object.keys(OrganizationInfo.properties).map((key) => [key, key])),
  ),
});

/** What tells of a colleague's request: the organisation, and of the sender the record, which names him in one of several ways. */
export function getSenderAccount(account: AccountOrContactInfo, record: Model): AccountOrContactInfo {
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

export const getFullName = ({ firstName, lastName }: ContactInfo): string =>
  `${firstName ?? ''} ${lastName ?? ''}`.trim();

/**
 * Returns the name of an organisation. The name of a governmental entity includes its section, which the registration stores
 * after a hyphen in `department`.
 */
export function getOrganisationName(
  organization: Pick<OrganizationInfo, 'name' | 'department' | 'organizationType'> = {},
): string | undefined {
  const { name, department } = organization;
  if (!name || !department) return name;
  const section = getSection(name, department, organization.organizationType);
  // Organisations without a section may have a single hyphen.
  return section.length > 1 ? name + section : name;
}

/** Returns the section of an organisation with its leading hyphen. */
function getSection(name: string, department: string, organizationType?: OptionItem): string {
  const startsWithName = `${department}-`.startsWith(`${name}-`);
  if (startsWithName) return department.slice(name.length);
  const isGovernmental = isOptionSelected(organizationType, UserRole.Governmental_Entity);
  if (!isGovernmental) return '';
  // `department` still starts with the name at the time of the registration.
  return /-[^-]*$/.exec(department)?.[0] ?? '';
}

/** The years that have passed since a birth. A day without an hour is held as its noon, but begins at midnight. */
export function getAge(birth: Date | string, { calculateAge }: CommonService): number {
  const birthTime = new Date(birth);
  if (+birthTime === +toUaeNoon(birthTime)) birthTime.setUTCHours(birthTime.getUTCHours() - 12);
  return calculateAge(birthTime);
}

export const getBirthValues = ({ dateOfBirth }: Pick<ContactInfo, 'dateOfBirth'>, commonService: CommonService) => ({
  dateOfBirth: dateOfBirth?.toISOString() ?? null,
  age: dateOfBirth && getAge(dateOfBirth, commonService),
});

/** All that a form may take from an account, as its fields hold it: a choice is there as a whole and by its `value`. */
function getAccountData(account: AccountOrContactInfo, commonService: CommonService) {
  const { emailAddress, contact, loggedInUser, organization } = account;
  const toPersonData = (person?: ContactInfo, accountEmail?: string) =>
    person && {
      ...person,
      emailAddress: accountEmail || person.emailAddress,
      /** Some requests take the person's own first. */
      ownEmailAddress: person.emailAddress || accountEmail,
      fullName: getFullName(person),
      ...getBirthValues(person, commonService),
    };
  const people = { contact: toPersonData(contact, emailAddress), loggedInUser: toPersonData(loggedInUser) };
  return {
    emailAddress,
    ...people,
    /** Whoever applies, for himself or for an organisation. */
    person: people.contact ?? people.loggedInUser,
    /** Its `fullName` names the section, too. */
    organization: organization && { ...organization, fullName: getOrganisationName(organization) },
    today: formatShortDate(),
    now: formatCompactTime(),
  };
}

type AccountData = ReturnType<typeof getAccountData>;
type PropertyPath<T> = {
  [K in keyof T & string]: NonNullable<T[K]> extends OptionItem ? K | `${K}.${keyof OptionItem & string}` : K;
}[keyof T & string];
type AccountPart = 'contact' | 'loggedInUser' | 'person' | 'organization';

/** Where an account tells something: "person.fullName", or "contact.gender.value". */
type AccountPath =
  | Exclude<keyof AccountData, AccountPart>
  | { [P in AccountPart]: `${P}.${PropertyPath<NonNullable<AccountData[P]>>}` }[AccountPart];

/** What an account fills in, by the keys of the fields. */
export type AccountMapping = Record<string, AccountPath>;

/** Returns the account data by field key. Fields are left out if the account has no such person or organisation. */
export function mapAccount(
  mapping: AccountMapping,
  account: AccountOrContactInfo,
  commonService: CommonService,
): Model {
  const accountData: Model = getAccountData(account, commonService);
  const values: Model = {};
  for (const [key, path] of Object.entries(mapping)) {
    const properties = path.split('.');
    const isPartMissing = properties.length > 1 && !accountData[properties[0]];
    if (isPartMissing) continue;
    values[key] = properties.reduce<Model | undefined>((part, property) => part?.[property], accountData);
  }
  return values;
}
