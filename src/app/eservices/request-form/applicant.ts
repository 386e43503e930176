import { AccountOrContactInfo, ContactInfo, OrganizationInfo } from '../../api/auth';
import { toUaeNoon } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { UserRole } from '../../common/auth/user-role';
import { CommonService } from '../../common/common.service';
import { formatCompactTime, formatShortDate } from '../../forms/dates';
import { isOptionSelected, Model } from '../../forms/form-definition';

/** ID of the option "Other" in the lists of nationalities and countries. */
export const OTHER_COUNTRY = '9859732a-4b98-eb11-a2cc-00155d006f1c';

/** Returns the person who submits the request: the account owner, or the signed-in user of an organisation. */
export const getApplicant = (account: AccountOrContactInfo): ContactInfo | undefined =>
  account.contact ?? account.loggedInUser;

/**
 * Sample account with all data of an organisation, but no personal data of its user. The app uses it to find the fields
 * that need personal data.
 */
export const ORGANISATION_ONLY = new AccountOrContactInfo({
  loggedInUser: new ContactInfo(),
  organization: new OrganizationInfo(
    Object.fromEntries(Object.keys(OrganizationInfo.properties).map((key) => [key, key])),
  ),
});

/**
 * Returns an account with the user's organisation and the sender of the request. The records store the sender's name
 * and phone number under different keys.
 */
export function getColleagueAccount(account: AccountOrContactInfo, storedRequest: Model): AccountOrContactInfo {
  const { email: emailAddress, idNumber, postOfficeBox } = storedRequest;
  const loggedInUser = new ContactInfo({
    firstName:
      storedRequest['fullName'] ??
      storedRequest['questionerName'] ??
      storedRequest['requerster'] ??
      storedRequest['contact']?.label,
    mobileNumber: storedRequest['mobileNumber'] ?? storedRequest['phoneNumber'] ?? storedRequest['mobile'],
    emailAddress,
    idNumber,
    postOfficeBox,
  });
  return new AccountOrContactInfo({ ...account, emailAddress, loggedInUser });
}

export const getFullName = ({ firstName, lastName }: ContactInfo): string =>
  `${firstName ?? ''} ${lastName ?? ''}`.trim();

/**
 * Returns the name of an organisation. The name of a governmental entity includes its section, which the registration
 * stores after a hyphen in `department`.
 */
export function getOrganisationName(
  organization: Pick<OrganizationInfo, 'name' | 'department' | 'organizationType'> = {},
): string | undefined {
  const { name, department } = organization;
  if (!name || !department) return name;
  const section = getSection(name, department, organization.organizationType);
  // The department of an organisation without a section can end with a hyphen.
  return section.length > 1 ? name + section : name;
}

/** Returns the section with a leading hyphen. */
function getSection(name: string, department: string, organizationType?: OptionItem): string {
  const startsWithName = `${department}-`.startsWith(`${name}-`);
  if (startsWithName) return department.slice(name.length);
  const isGovernmental = isOptionSelected(organizationType, UserRole.Governmental_Entity);
  if (!isGovernmental) return '';
  // The organisation has a new name, but its department still starts with the old one.
  const lastPartWithHyphen = /-[^-]*$/;
  return lastPartWithHyphen.exec(department)?.[0] ?? '';
}

/** Returns the age in years. A date without a time is stored as noon, but counts from midnight. */
export function getAge(birth: Date | string, { calculateAge }: CommonService): number {
  const birthTime = new Date(birth);
  const hasOnlyDate = +birthTime === +toUaeNoon(birthTime);
  const hoursFromMidnightToNoon = 12;
  if (hasOnlyDate) birthTime.setUTCHours(birthTime.getUTCHours() - hoursFromMidnightToNoon);
  return calculateAge(birthTime);
}

export const getBirthValues = ({ dateOfBirth }: Pick<ContactInfo, 'dateOfBirth'>, commonService: CommonService) => ({
  dateOfBirth: dateOfBirth?.toISOString() ?? null,
  age: dateOfBirth && getAge(dateOfBirth, commonService),
});

/** Returns all account data that can prefill a form. */
function getAccountData(account: AccountOrContactInfo, commonService: CommonService) {
  const { emailAddress, contact, loggedInUser, organization } = account;
  const toPersonData = (person?: ContactInfo, accountEmail?: string) =>
    person && {
      ...person,
      emailAddress: accountEmail || person.emailAddress,
      /** Some requests use the e-mail address of the person instead of the one of the account. */
      ownEmailAddress: person.emailAddress || accountEmail,
      fullName: getFullName(person),
      ...getBirthValues(person, commonService),
    };
  const people = { contact: toPersonData(contact, emailAddress), loggedInUser: toPersonData(loggedInUser) };
  return {
    emailAddress,
    ...people,
    /** The person who submits the request. */
    person: people.contact ?? people.loggedInUser,
    /** The full name includes the section of a governmental entity. */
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

/** Path of a property in the account data, such as "person.fullName" or "contact.gender.value". */
type AccountPath =
  | Exclude<keyof AccountData, AccountPart>
  | { [P in AccountPart]: `${P}.${PropertyPath<NonNullable<AccountData[P]>>}` }[AccountPart];

/** Account properties that prefill a form, by field key. */
export type AccountMapping = Record<string, AccountPath>;

/** Returns the account data by field key. Leaves out a field if the account has no such person or organisation. */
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
