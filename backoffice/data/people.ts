/*
 * Builds the accounts that tests sign in with, as new account objects on each call of people. The
 * builders individual and organisation both create their persons through person, which takes the
 * next value of a counter shared by the module. That value goes into identity and phone numbers,
 * so they depend on the order of the calls, whereas ids come from e-mail addresses. Two of the
 * accounts, charity and member, deliberately share one organisation and one list of members.
 */
import type { ContactInfo, OrganizationInfo } from '../../src/app/api/auth';
import type { Entry } from '../entry';
import { identifier } from '../text';
import { nationality } from './nationalities';

export type Person = Omit<Entry<ContactInfo>, 'id'> & { id: string };
/**
 * Documents are narrowed to plain strings here, and may be absent.
 */
export type Organization = Omit<Entry<OrganizationInfo>, 'id' | 'documents'> & { id: string; documents?: string[] };

/** A person, as the records of requests and the lists of contacts tell of him. */
export const contactOf = (person: Person) => ({
  ...person,
  contactId: person.id,
  email: person.emailAddress,
  phoneNumber: person.mobileNumber,
  fullName: `${person.firstName} ${person.lastName}`,
});

export interface Account {
  email: string;
  password: string;
  /** 0: active, 1: the e-mail address is not confirmed yet, 2: not approved yet. */
  status: number;
  /**
   * 266990000 for an individual and 266990001 for an organisation.
   */
  registrationType: number;
  /**
   * For organisations this code is also the source of organizationType.
   */
  role: number;
  /**
   * Individuals get '6' and organisations '5', except the account called member, which gets '4'.
   */
  accountType?: string;
  /** The national identity that is linked to the account. */
  uuid?: string;
  registeredByIdentity?: boolean;
  /** An individual, or the person who acts for an organisation. */
  contact?: Person;
  /**
   * Filled by organisation, while individual fills contact instead, so an account built here has
   * one of the two and not both.
   */
  loggedInUser?: Person;
  organization?: Organization;
  /**
   * Empty for an individual. For an organisation it starts with the persons made by the builder.
   */
  members: Person[];
}

export const password = 'Velmo@2025';

/**
 * Number of persons made since people last started.
 */
let count = 0;

/**
 * The identity number must stay above the phone numbers, because it raises the counter that they
 * read. The seventh person gets 784-1985-1242344-7, 0501305274 and 043210007. Values in `more`
 * come last and replace the defaults.
 */
const person = (email: string, firstName: string, lastName: string, more: Partial<Person> = {}): Person => ({
  id: identifier('contact', email),
  emailAddress: email,
  firstName,
  lastName,
  idNumber: `784-1985-${String(1234567 + ++count * 1111)}-${count % 10}`,
  mobileNumber: `05${String(1234567 + count * 10101).padStart(8, '0')}`,
  homeNumber: `04${3210000 + count}`,
  address: 'حي النخيل، شارع 12',
  postOfficeBox: '1134',
  nationality: nationality('ARE'),
  gender: 266990000,
  maritalStatus: 266990001,
  preferredLanguage: 266990000,
  education: 266990003,
  dateOfBirth: '1985-04-12T00:00:00',
  age: 40,
  isDonor: false,
  ...more,
});

/**
 * `more` changes the person, not the account; a different status has to be set on the result.
 */
const individual = (email: string, firstName: string, lastName: string, more: Partial<Person> = {}): Account => ({
  email,
  password,
  status: 0,
  registrationType: 266990000,
  role: 266990005,
  accountType: '6',
  uuid: identifier('identity', email),
  contact: person(email, firstName, lastName, more),
  members: [],
});

const organisation = (
  email: string,
  role: number,
  name: string,
  nameEnglish: string,
  [firstName, lastName]: [string, string],
  accountType: string | undefined = '5',
): Account => {
  // Made before the organisation, which copies its id and mobile number into the author fields.
  // For roles other than 266990000 the last spread adds nothing, so the default phone number and
  // box remain.
  const loggedInUser = person(email, firstName, lastName, {
    jobTitle: 'مدير',
    contactRole: accountType ?? '4',
    // the charities' forms write the country's code themselves, and ask for a box that nobody has entered here
    ...(role === 266990000 && { homeNumber: '04 321-0011', postOfficeBox: undefined }),
  });
  // The address is made from the organisation's e-mail and the given name, so the same two names
  // can be used for every organisation without passing the same input.
  const member = (name: string, family: string, contactRole: string) =>
    person(`${identifier(email, name).slice(0, 6)}@example.com`, name, family, { contactRole });
  // Role 266990006 is stored as organisation type 266990004; other roles are stored unchanged. The
  // department keeps its hyphen even when no section follows, as in "شركة الروابي-". The first
  // member is the same object as loggedInUser, so a change to one shows in both.
  return {
    email,
    password,
    status: 0,
    registrationType: 266990001,
    role,
    accountType,
    loggedInUser,
    organization: {
      id: identifier('account', email),
      organizationType: role === 266990006 ? 266990004 : role,
      name,
      nameEnglish,
      // only governmental entities name a section when they register
      department: `${name}-${role === 266990003 ? 'الشؤون الإدارية' : ''}`,
      addressInUae: 'المرسى',
      city: 'كارسا',
      website: 'https://example.org',
      authorId: loggedInUser.id,
      authorName: `${firstName} ${lastName}`,
      authorFirstName: firstName,
      authorLastName: lastName,
      authorMobileNumber: loggedInUser.mobileNumber,
      authorNationality: nationality('ARE'),
      administratorId: identifier('administrator', email),
      administratorName: 'مريم الكعبي',
      administratorFirstName: 'مريم',
      administratorLastName: 'الكعبي',
      administratorEmail: `admin.${email}`,
      administratorMobileNumber: '050-987 6543',
      administratorNationality: nationality('ARE'),
      gender: 266990000,
      maritalStatus: 266990001,
      dateOfBirth: '1979-01-20T00:00:00',
    },
    members: [loggedInUser, member('مريم', 'الكعبي', '4'), member('خالد', 'النعيمي', '2')],
  };
};

/** The accounts that everybody can sign in with; a test names them by their keys. */
export const people = () => {
  // Makes repeated calls give the same numbers. One call creates 29 persons, so without the reset
  // the next call would start at 30.
  count = 0;
  const charity = organisation('charity@example.com', 266990000, 'جمعية الواحة الخيرية', 'Al Waha Charity', [
    'سالم',
    'الشامسي',
  ]);
  const { organization, members } = charity;
  // The empty names do no harm, since the organisation and members built here are replaced by the
  // charity's below.
  const member = organisation('member@example.com', 266990000, '', '', ['ليلى', 'الزعابي'], '4');
  // Adds to the charity's own array, so both accounts list four persons. The builder always sets
  // loggedInUser, although the type leaves it optional.
  members.push(member.loggedInUser!);
  // Properties are evaluated in order, so an account inserted in the middle shifts the numbers of
  // those after it; adding at the end leaves them alone. The birth date of young follows the
  // current year, so he does not outgrow the age of 16.
  return {
    individual: individual('individual@example.com', 'أحمد', 'المنصوري'),
    donor: individual('donor@example.com', 'فاطمة', 'الهاشمي', { isDonor: true, gender: 266990001 }),
    charity,
    institute: organisation('institute@example.com', 266990001, 'معهد الفنار الإسلامي', 'Al Fanar Islamic Institute', [
      'يوسف',
      'المهيري',
    ]),
    centre: organisation('centre@example.com', 266990002, 'مركز السدرة لتحفيظ القرآن', 'Al Sidra Memorization Centre', [
      'عائشة',
      'السويدي',
    ]),
    official: organisation('official@example.com', 266990003, 'هيئة المرسى', 'Al Marsa Authority', ['حمد', 'الفلاسي']),
    other: organisation('other@example.com', 266990004, 'شركة الروابي', 'Al Rawabi Company', ['ناصر', 'البلوشي']),
    special: organisation('special@example.com', 266990006, 'لجنة الزكاة', 'Zakat Committee', ['راشد', 'الكتبي']),
    /** Belongs to the charity, but does not administer it. */
    member: { ...member, organization, members },
    unconfirmed: { ...individual('unconfirmed@example.com', 'عمر', 'الحمادي'), status: 1 },
    unapproved: {
      ...organisation('unapproved@example.com', 266990000, 'جمعية التلال', 'Al Tilal Charity', ['هند', 'المري']),
      status: 2,
    },
    young: individual('young@example.com', 'ماجد', 'الظاهري', {
      dateOfBirth: `${new Date().getFullYear() - 16}-01-01T08:00:00.000Z`,
    }),
    undated: individual('undated@example.com', 'سعيد', 'الكندي', { dateOfBirth: '0001-01-01T00:00:00' }),
  } satisfies Record<string, Account>;
};

/**
 * Stays a union of the exact keys because people uses `satisfies`; a return type of Record<string,
 * Account> would widen it to string.
 */
export type AccountName = keyof ReturnType<typeof people>;
