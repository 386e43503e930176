import { AccountOrContactInfo, ContactInfo, OrganizationInfo } from '../../api/auth';
import { createUaeDate, getUaeDateParts } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { UserRole } from '../../common/auth/user-role';
import { CommonService } from '../../common/common.service';
import { formatCompactTime, formatShortDate } from '../../forms/dates';
import { isOptionSelected, Model } from '../../forms/form-definition';
import { hasValue } from '../../forms/option-lists.service';

/** ID of the option "Other" in the lists of nationalities and countries. */
export const OTHER_COUNTRY = '9859732a-4b98-eb11-a2cc-00155d006f1c';

/** Returns the person who submits the request: the account owner, or the signed-in user of an organisation. */
export const getApplicant = (account: AccountOrContactInfo): ContactInfo | undefined =>
  account.contact ?? account.loggedInUser;

/** Returns the person who has submitted a request. Each service stores this data under different keys. */
export function getApplicantOfRequest(request: Model): ContactInfo {
  const { email: emailAddress, idNumber, postOfficeBox } = request;
  const fullName =
    request['fullName'] ?? request['questionerName'] ?? request['requerster'] ?? request['contact']?.label;
  const mobileNumber = request['mobileNumber'] ?? request['phoneNumber'] ?? request['mobile'];
  // Requests do not separate the first name from the last name.
  return new ContactInfo({ firstName: fullName, mobileNumber, emailAddress, idNumber, postOfficeBox });
}

/** Returns the applicant of a request, and fills in the data that the request lacks from the signed-in user. */
export function fillInMissingData(applicant: ContactInfo, signedInUser?: ContactInfo): ContactInfo {
  const requestData = Object.entries(applicant).filter(([, value]) => hasValue(value));
  // The first name of the applicant contains their last name, too.
  return new ContactInfo({ ...signedInUser, lastName: undefined, ...Object.fromEntries(requestData) });
}

export const getFullName = ({ firstName, lastName }: ContactInfo): string =>
  `${firstName ?? ''} ${lastName ?? ''}`.trim();

type Organization = Pick<OrganizationInfo, 'name' | 'department' | 'organizationType'>;

/**
 * Returns the name of an organisation. For a governmental entity, the name ends with its section, for example "Karsa
 * Authority-Finance".
 */
export function getOrganisationName(organization: Organization = {}): string | undefined {
  const { name } = organization;
  const section = getSection(organization);
  return name && section ? `${name}-${section}` : name;
}

/** Returns the section of a governmental entity, for example "Finance" if `department` is "Karsa Authority-Finance". */
function getSection({ name, department, organizationType }: Organization): string | undefined {
  const isGovernmental = isOptionSelected(organizationType, UserRole.Governmental_Entity);
  if (!isGovernmental || !department) return undefined;
  const hasSection = department.includes('-') && department !== name;
  if (!hasSection) return undefined;
  if (department.startsWith(`${name}-`)) return department.slice(`${name}-`.length);
  // After a change of `name`, `department` still starts with the old name, for example "Al-Karsa Office-Finance".
  return department.split('-').at(-1);
}

/** Returns the age of a person in years. It counts from the start of the day on which they were born. */
export function getAge(dateOfBirth: Date | string, commonService: Pick<CommonService, 'calculateAge'>): number {
  const { year, month, day } = getUaeDateParts(dateOfBirth);
  const startOfDay = createUaeDate(year, month, day, 0);
  return commonService.calculateAge(startOfDay);
}

export const getBirthValues = ({ dateOfBirth }: Pick<ContactInfo, 'dateOfBirth'>, commonService: CommonService) => ({
  dateOfBirth: dateOfBirth?.toISOString() ?? null,
  age: dateOfBirth && getAge(dateOfBirth, commonService),
});

/** Returns the data of a person, and values that forms need in addition, such as the full name and the age. */
function getPersonData(person: ContactInfo, commonService: CommonService, accountEmail?: string) {
  const { emailAddress: personEmail } = person;
  return {
    ...person,
    ...getBirthValues(person, commonService),
    fullName: getFullName(person),
    // Most forms show the e-mail address of the account. A few show that of the person.
    emailAddress: accountEmail || personEmail,
    ownEmailAddress: personEmail || accountEmail,
  };
}

/** Returns all data that can prefill form fields. An `AccountMapping` selects it by paths such as "person.fullName". */
function getPrefillData(account: AccountOrContactInfo, commonService: CommonService) {
  const { emailAddress, organization } = account;
  // An individual has `contact`. An organisation has `loggedInUser`, the person who acts for it.
  const contact = account.contact && getPersonData(account.contact, commonService, emailAddress);
  // The signed-in user of an organisation has an e-mail address of their own, which can differ from that of the account.
  const loggedInUser = account.loggedInUser && getPersonData(account.loggedInUser, commonService);
  return {
    emailAddress,
    contact,
    loggedInUser,
    // The person who submits the request, for both kinds of accounts.
    person: contact ?? loggedInUser,
    organization: organization && { ...organization, fullName: getOrganisationName(organization) },
    today: formatShortDate(),
    now: formatCompactTime(),
  };
}

type PrefillData = ReturnType<typeof getPrefillData>;
type PropertyPath<T> = {
  [K in keyof T & string]: NonNullable<T[K]> extends OptionItem ? K | `${K}.${keyof OptionItem & string}` : K;
}[keyof T & string];
type AccountPart = 'contact' | 'loggedInUser' | 'person' | 'organization';

/** Path of a property in the prefill data, such as "person.fullName" or "contact.gender.value". */
type PrefillPath =
  | Exclude<keyof PrefillData, AccountPart>
  | { [P in AccountPart]: `${P}.${PropertyPath<NonNullable<PrefillData[P]>>}` }[AccountPart];

/** Maps form fields to the account data that prefills them. The keys are the field keys. */
export type AccountMapping = Record<string, PrefillPath>;

/** Returns the values with which the account prefills the form. The keys are the field keys. */
export function mapAccount(
  mapping: AccountMapping,
  account: AccountOrContactInfo,
  commonService: CommonService,
): Model {
  const prefillData = getPrefillData(account, commonService);
  const values: Model = {};
  for (const [fieldKey, path] of Object.entries(mapping)) values[fieldKey] = getValueAtPath(prefillData, path);
  return values;
}

/** Returns the value at a path of property names, such as "contact.gender.value". */
function getValueAtPath(record: Model, path: PrefillPath): unknown {
  let value: Model | undefined = record;
  for (const propertyName of path.split('.')) value = value?.[propertyName];
  return value;
}
