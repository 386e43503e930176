/*
 * Creates the demo accounts and defines the types and codes that describe them.
 * `createDemoAccounts` uses one builder for individuals and one for organisations, and both get
 * their people from `createPerson`, which numbers them with the shared `count`. The order of the
 * calls therefore decides each person's ID and phone numbers. The charity and its ordinary member
 * share one organisation and one member list, so a change through either account shows in the
 * other.
 */
import type { ContactInfo, OrganizationInfo } from '../../src/app/api/auth';
import { UserRole } from '../../src/app/common/auth/user-role';
import type { RecordData } from '../result-data';
import { createStableId } from '../text';
import { getNationalityId } from './nationalities';

export type Person = Omit<RecordData<ContactInfo>, 'id'> & { id: string };
export type Organization = Omit<RecordData<OrganizationInfo>, 'id' | 'documents'> & {
  id: string;
  documents?: string[];
};

/** Returns a person with additional property names, because some API calls return "email" instead of "emailAddress". */
export const getContactRecord = (person: Person) => ({
  ...person,
  contactId: person.id,
  email: person.emailAddress,
  phoneNumber: person.mobileNumber,
  fullName: `${person.firstName} ${person.lastName}`,
});

/**
 * `as const` keeps the literal values 0, 1 and 2, so that `Account.status` accepts only these and
 * not any number.
 */
export const accountStatus = { active: 0, unconfirmed: 1, unapproved: 2 } as const;

export const registrationTypes = { individual: 266990000, organisation: 266990001 } as const;

/**
 * The account type of an organisation is also written to the contact role of its user, so "5" must
 * stay equal to `contactRoles.administrator`.
 */
export const accountTypes = { organisationAdministrator: '5', individual: '6' } as const;

export const contactRoles = { coordinator: '2', member: '4', administrator: '5' } as const;

export interface Account {
  email: string;
  password: string;
  status: (typeof accountStatus)[keyof typeof accountStatus];
  registrationType: number;
  role: number;
  accountType?: string;
  /** The ID of the user at the national digital identity, if the account is linked to it. */
  uuid?: string;
  registeredByIdentity?: boolean;
  /** The account holder of an individual account. Organisation accounts have `loggedInUser` instead. */
  contact?: Person;
  loggedInUser?: Person;
  organization?: Organization;
  /**
   * Empty for individuals. For the organisations built here, the list starts with the same object
   * as `loggedInUser`.
   */
  members: Person[];
}

export const demoPassword = 'Velmo@2025';

let count = 0;

/**
 * `++count` in `idNumber` must run before the phone numbers read `count`, so the order of the
 * properties matters. For the first person, the ID contains 1234567 + 1111 = 1235678. The mobile
 * number uses 1234567 + 10101 = 1244668, padded to eight digits, which gives 0501244668. `more`
 * comes last and can replace any default, even with `undefined`.
 */
const createPerson = (email: string, firstName: string, lastName: string, more: Partial<Person> = {}): Person => ({
  id: createStableId('contact', email),
  emailAddress: email,
  firstName,
  lastName,
  idNumber: `784-1985-${String(1234567 + ++count * 1111)}-${count % 10}`,
  mobileNumber: `05${String(1234567 + count * 10101).padStart(8, '0')}`,
  homeNumber: `04${3210000 + count}`,
  address: 'حي النخيل، شارع 12',
  postOfficeBox: '1134',
  nationality: getNationalityId('ARE'),
  gender: 266990000,
  maritalStatus: 266990001,
  preferredLanguage: 266990000,
  education: 266990003,
  dateOfBirth: '1985-04-12T00:00:00',
  age: 40,
  isDonor: false,
  ...more,
});

const createIndividualAccount = (
  email: string,
  firstName: string,
  lastName: string,
  more: Partial<Person> = {},
): Account => ({
  email,
  password: demoPassword,
  status: accountStatus.active,
  registrationType: registrationTypes.individual,
  role: UserRole.Individual,
  accountType: accountTypes.individual,
  uuid: createStableId('identity', email),
  contact: createPerson(email, firstName, lastName, more),
  members: [],
});

const createOrganisationAccount = (
  email: string,
  role: number,
  name: string,
  nameEnglish: string,
  [firstName, lastName]: [string, string],
  accountType: string | undefined = accountTypes.organisationAdministrator,
): Account => {
  // Created before the organisation, which takes its author's ID and mobile number from this
  // person.
  const loggedInUser = createPerson(email, firstName, lastName, {
    jobTitle: 'مدير',
    contactRole: accountType ?? '4',
    // Tests check that the forms of charities add the country code to the phone number and ask for a missing post
    // office box.
    ...(role === 266990000 && { homeNumber: '04 321-0011', postOfficeBox: undefined }),
  });
  // The email address is derived from the organisation's email and the member's first name,
  // because the same two members are added to each organisation.
  const createMember = (memberFirstName: string, memberLastName: string, contactRole: string) => {
    const memberEmail = `${createStableId(email, memberFirstName).slice(0, 6)}@example.com`;
    return createPerson(memberEmail, memberFirstName, memberLastName, { contactRole });
  };
  // The role doubles as the organisation type, except that 266990006 becomes 266990004.
  return {
    email,
    password: demoPassword,
    status: accountStatus.active,
    registrationType: registrationTypes.organisation,
    role,
    accountType,
    loggedInUser,
    organization: {
      id: createStableId('account', email),
      organizationType: role === 266990006 ? 266990004 : role,
      name,
      nameEnglish,
      // Only governmental entities have a department, for example "Administrative Affairs".
      department: `${name}-${role === 266990003 ? 'الشؤون الإدارية' : ''}`,
      addressInUae: 'المرسى',
      city: 'كارسا',
      website: 'https://example.org',
      authorId: loggedInUser.id,
      authorName: `${firstName} ${lastName}`,
      authorFirstName: firstName,
      authorLastName: lastName,
      authorMobileNumber: loggedInUser.mobileNumber,
      authorNationality: getNationalityId('ARE'),
      administratorId: createStableId('administrator', email),
      administratorName: 'مريم الكعبي',
      administratorFirstName: 'مريم',
      administratorLastName: 'الكعبي',
      administratorEmail: `admin.${email}`,
      administratorMobileNumber: '971-50 987 6543',
      administratorNationality: getNationalityId('ARE'),
      gender: 266990000,
      maritalStatus: 266990001,
      dateOfBirth: '1979-01-20T00:00:00',
    },
    members: [
      loggedInUser,
      createMember('مريم', 'الكعبي', contactRoles.member),
      createMember('خالد', 'النعيمي', contactRoles.coordinator),
    ],
  };
};

/** Creates the demo accounts. Tests sign in with the keys of the result, for example "charity". */
export const createDemoAccounts = () => {
  // Restarts the numbering so that each call gives the same people the same numbers. One call
  // creates 29 people, so without the reset a second call would go on at 30. An account inserted
  // in the middle shifts the numbers of those after it.
  count = 0;
  const charity = createOrganisationAccount(
    'charity@example.com',
    266990000,
    'جمعية الواحة الخيرية',
    'Al Waha Charity',
    ['سالم', 'الشامسي'],
  );
  const { organization, members } = charity;
  // The names are empty because the result below replaces this account's own organisation and
  // member list with those of the charity. The "4" makes its user an ordinary member.
  const member = createOrganisationAccount('member@example.com', 266990000, '', '', ['ليلى', 'الزعابي'], '4');
  // `push` changes the charity's own array, so both accounts list four members. The `!` holds
  // because the organisation builder sets `loggedInUser`.
  members.push(member.loggedInUser!);
  // `satisfies` checks the accounts but keeps their exact keys, on which `AccountName` is based.
  // The two inactive accounts set `status` after the spread, since the active status would win
  // otherwise. The young person is born on 1 January sixteen years back, and so is 16 for the
  // whole year.
  return {
    individual: createIndividualAccount('individual@example.com', 'أحمد', 'المنصوري'),
    donor: createIndividualAccount('donor@example.com', 'فاطمة', 'الهاشمي', { isDonor: true, gender: 266990001 }),
    charity,
    institute: createOrganisationAccount(
      'institute@example.com',
      266990001,
      'معهد الفنار الإسلامي',
      'Al Fanar Islamic Institute',
      ['يوسف', 'المهيري'],
    ),
    centre: createOrganisationAccount(
      'centre@example.com',
      266990002,
      'مركز السدرة لتحفيظ القرآن',
      'Al Sidra Memorization Centre',
      ['عائشة', 'السويدي'],
    ),
    official: createOrganisationAccount('official@example.com', 266990003, 'هيئة المرسى', 'Al Marsa Authority', [
      'حمد',
      'الفلاسي',
    ]),
    other: createOrganisationAccount('other@example.com', 266990004, 'شركة الروابي', 'Al Rawabi Company', [
      'ناصر',
      'البلوشي',
    ]),
    special: createOrganisationAccount('special@example.com', 266990006, 'لجنة الزكاة', 'Zakat Committee', [
      'راشد',
      'الكتبي',
    ]),
    /** A member of the demo charity who is not its administrator. */
    member: { ...member, organization, members },
    unconfirmed: {
      ...createIndividualAccount('unconfirmed@example.com', 'عمر', 'الحمادي'),
      status: accountStatus.unconfirmed,
    },
    unapproved: {
      ...createOrganisationAccount('unapproved@example.com', 266990000, 'جمعية التلال', 'Al Tilal Charity', [
        'هند',
        'المري',
      ]),
      status: accountStatus.unapproved,
    },
    young: createIndividualAccount('young@example.com', 'ماجد', 'الظاهري', {
      dateOfBirth: `${new Date().getFullYear() - 16}-01-01T08:00:00.000Z`,
    }),
    undated: createIndividualAccount('undated@example.com', 'سعيد', 'الكندي', { dateOfBirth: '0001-01-01T00:00:00' }),
  } satisfies Record<string, Account>;
};

export type AccountName = keyof ReturnType<typeof createDemoAccounts>;
