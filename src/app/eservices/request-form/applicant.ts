import { AccountOrContactInfo, ContactInfo, OrganizationInfo } from '../../api/auth';
import { createUaeDate, getUaeDateParts, toUaeNoon } from '../../api/core/uae-time';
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

/** Returns the person who has submitted a request. Each service stores this data under different keys. */
export function getApplicantOfRequest(request: Model): ContactInfo {
  const { email: emailAddress, idNumber, postOfficeBox } = request;
  const firstName =
    request['fullName'] ?? request['questionerName'] ?? request['requerster'] ?? request['contact']?.label;
  const mobileNumber = request['mobileNumber'] ?? request['phoneNumber'] ?? request['mobile'];
  return new ContactInfo({ firstName, mobileNumber, emailAddress, idNumber, postOfficeBox });
}

export const getFullName = ({ firstName, lastName }: ContactInfo): string =>
  `${firstName ?? ''} ${lastName ?? ''}`.trim();

/**
 * Returns the name of an organisation. For a governmental entity, the name ends with its section, for example "Karsa
 * Authority-Finance".
 */
export function getOrganisationName(
  organization: Pick<OrganizationInfo, 'name' | 'department' | 'organizationType'> = {},
): string | undefined {
  const { name, department } = organization;
  if (!name || !department) return name;
  const section = getSection(name, department, organization.organizationType);
  // A section that consists only of a hyphen is empty.
  return section.length > 1 ? name + section : name;
}

/** Returns the section of a governmental entity, including the hyphen before it, for example "-Finance". */
function getSection(name: string, department: string, organizationType?: OptionItem): string {
  // Adds hyphens, so that "Al-Noor" does not match the start of "Al-Noori".
  const startsWithName = `${department}-`.startsWith(`${name}-`);
  if (startsWithName) return department.slice(name.length);
  const isGovernmental = isOptionSelected(organizationType, UserRole.Governmental_Entity);
  if (!isGovernmental) return '';
  // If the organisation has been renamed, `department` still starts with the old name. The section is then the part
  // after the last hyphen.
  const lastPartWithHyphen = /-[^-]*$/;
  return lastPartWithHyphen.exec(department)?.[0] ?? '';
}

/** Returns the age of a person in years. It counts from the time of birth, or from midnight if only the date is known. */
export function getAge(dateOfBirth: Date | string, { calculateAge }: Pick<CommonService, 'calculateAge'>): number {
  const birth = new Date(dateOfBirth);
  // When the app parses a date without a time, it sets the time to noon.
  const isTimeUnknown = birth.getTime() === toUaeNoon(birth).getTime();
  if (!isTimeUnknown) return calculateAge(birth);
  const { year, month, day } = getUaeDateParts(birth);
  const midnight = createUaeDate(year, month, day, 0);
  return calculateAge(midnight);
}

export const getBirthValues = ({ dateOfBirth }: Pick<ContactInfo, 'dateOfBirth'>, commonService: CommonService) => ({
  dateOfBirth: dateOfBirth?.toISOString() ?? null,
  age: dateOfBirth && getAge(dateOfBirth, commonService),
});

/** Returns the data of a person, with the values that forms need in addition, such as the full name and the age. */
function getPersonData(person: ContactInfo, commonService: CommonService, accountEmail?: string) {
  return {
    ...person,
    ...getBirthValues(person, commonService),
    fullName: getFullName(person),
    /** E-mail address of the account, or of the person if the account has none. */
    emailAddress: accountEmail || person.emailAddress,
    /** E-mail address of the person, or of the account if the person has none. */
    ownEmailAddress: person.emailAddress || accountEmail,
  };
}

/** Returns all data of the account that can prefill form fields. */
function getAccountData(account: AccountOrContactInfo, commonService: CommonService) {
  const { emailAddress, organization } = account;
  const contact = account.contact && getPersonData(account.contact, commonService, emailAddress);
  // The signed-in user of an organisation has an e-mail address of their own, which can differ from that of the account.
  const loggedInUser = account.loggedInUser && getPersonData(account.loggedInUser, commonService);
  return {
    emailAddress,
    contact,
    loggedInUser,
    /** The person who submits the request: the account owner, or the signed-in user of an organisation. */
    person: contact ?? loggedInUser,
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

/** Maps form fields to the account data that prefills them. The keys are the field keys. */
export type AccountMapping = Record<string, AccountPath>;

/** Returns the values with which the account prefills the form. The keys are the field keys. */
export function mapAccount(
  mapping: AccountMapping,
  account: AccountOrContactInfo,
  commonService: CommonService,
): Model {
  const accountData: Model = getAccountData(account, commonService);
  // A path consists of property names, for example "contact.gender.value".
  const getValue = (path: AccountPath) =>
    path.split('.').reduce<Model | undefined>((record, property) => record?.[property], accountData);
  return Object.fromEntries(Object.entries(mapping).map(([fieldKey, path]) => [fieldKey, getValue(path)]));
}
