/*
 * Handles sign-in, registration, organisation members and the request lists of the dashboard for
 * the app's AuthClient. The handlers keep no state of their own: they read and change the
 * accounts, sessions, one-time codes and identity profiles of the back office, and changes to an
 * account are made on the stored object itself. Most refusals are ordinary results, such as
 * isSuccess false or an empty object, while reading signedInAccount ends a visitor's call with
 * 401. Sign-in by identity takes several calls: a code buys an identity token, the token gives the
 * profile, and the profile's uuid finds the account that gets a session.
 */
import { randomUUID } from 'node:crypto';
import { AuthClient, type ContactInfo } from '../../src/app/api/auth';
import { createController, HttpError, type ApiCall } from '../controller';
import { UserRole } from '../../src/app/common/auth/user-role';
import {
  accountStatus,
  accountTypes,
  contactRoles,
  registrationTypes,
  type Account,
  type Organization,
  type Person,
} from '../data/accounts';
import type { IdentityProfile } from '../identity-provider';
import type { RecordData } from '../result-data';
import { countByStatus, getRequestSummary, isOwnedBy, paginate, statusCodes, type StoredRequest } from '../requests';
import { codeCheckIds } from '../sessions';

/**
 * Accounts of individuals fill contact and new organisations fill loggedInUser, so the missing one
 * is dropped. The administrator of a new organisation is both loggedInUser and a member, and
 * therefore appears twice, as the same object.
 */
const getPersons = ({ contact, loggedInUser, members }: Account) =>
  [contact, loggedInUser, ...members].filter((person) => person !== undefined);

/**
 * Returns the service requests or support tickets of the signed-in account and its organisation. Every account also
 * finds a demo request by its full request number.
 */
const findOwnRequests = ({ backOffice, signedInAccount, body }: ApiCall, type: 'service' | 'case') =>
  backOffice.requestStore.all.filter((request) => {
    // Requests for the entity "incident" are the support tickets; those of any other entity count
    // as services.
    const requestType = request.service.entity === 'incident' ? 'case' : 'service';
    if (requestType !== type) return false;
    // A request without an owner is matched by its exact number, including case and hyphens,
    // unlike the looser search in filterRequests.
    const isDemoRequest = !request.owner;
    return isOwnedBy(request, signedInAccount) || (isDemoRequest && request.number === body?.['requestNumber']);
  });

/**
 * The counts cover the whole list that is passed in, not just the returned page. After a filter,
 * they therefore describe the filtered requests.
 */
const toRequestPage = (
  requests: StoredRequest[],
  { pageIndex, pageSize }: { pageIndex?: string; pageSize?: string },
) => ({
  ...paginate(requests.map(getRequestSummary), pageIndex, pageSize),
  ...countByStatus(requests),
});

/**
 * Makes numbers comparable however they are typed: "AB-12" becomes "ab12", and a missing number
 * becomes an empty text.
 */
const normalizeNumber = (number: unknown) =>
  String(number ?? '')
    .replaceAll('-', '')
    .toLowerCase();

const filterRequests = (requests: StoredRequest[], { requestStatus, requestNumber }: Record<string, unknown>) =>
  requests.filter(({ number, state }) => {
    // The status may arrive as a number or as text, so it is compared as text. Without a status,
    // requests in any state pass.
    const hasStatus = !requestStatus || statusCodes[state] === String(requestStatus);
    // A part of the number is enough: "b-12" finds "AB-12-NEW", because "ab12new" contains "b12".
    // An empty search text is contained in every number, so it filters nothing.
    const hasNumber = normalizeNumber(number).includes(normalizeNumber(requestNumber).trim());
    return hasStatus && hasNumber;
  });

interface Registration {
  email: string;
  password: string;
  contact?: RecordData<ContactInfo> & { uaepassContact?: boolean };
  organization?: Organization;
}

/** Returns the error code that explains why a registration is invalid, or undefined if it is valid. */
function getRegistrationError({ backOffice, body }: Pick<ApiCall, 'backOffice' | 'body'>, registration: Registration) {
  const { email, password, organization } = registration;
  if (backOffice.findAccountByEmail(email)) return 'emailAlreadyExist';
  const registeredDepartments = backOffice.accounts.map((account) => account.organization?.department);
  if (organization && registeredDepartments.includes(organization.department)) return 'departmentAlreadyExist';
  // Two missing passwords are equal here. The check for an empty password in the next line is what
  // rejects them.
  const isPasswordConfirmed = body['password'] === body['confirmPassword'];
  return email && password && isPasswordConfirmed ? undefined : 'invalidData';
}

/**
 * Creates an account for a new individual or organisation. Accounts that are registered with the national digital
 * identity are active at once.
 */
function createAccount({ email, password, contact, organization }: Registration, identity?: IdentityProfile): Account {
  // The new ID and the checked e-mail address come after the spread, so values of the same name in
  // the submitted contact cannot replace them.
  const person: Person = { ...contact, id: randomUUID(), emailAddress: email };
  // Without an identity profile, an organisation or a donor starts as unapproved, and any other
  // individual as unconfirmed.
  const needsApproval = !!organization || !!contact?.isDonor;
  const inactiveStatus = needsApproval ? accountStatus.unapproved : accountStatus.unconfirmed;
  const newAccount = {
    email,
    password,
    status: identity ? accountStatus.active : inactiveStatus,
    uuid: identity?.uuid,
    registeredByIdentity: identity !== undefined,
  };
  if (organization) return createOrganizationAccount(newAccount, organization, person);
  return {
    ...newAccount,
    registrationType: registrationTypes.individual,
    role: UserRole.Individual,
    accountType: accountTypes.individual,
    contact: person,
    members: [],
  };
}

/** Creates the account of a new organisation. Its first member is the administrator. */
function createOrganizationAccount(
  newAccount: Pick<Account, 'email' | 'password' | 'status'>,
  organization: Organization,
  person: Person,
): Account {
  // The first word becomes the first name and the rest the last name: "A B C" gives "A" and "B C".
  // A missing name gives two empty texts.
  const [firstName, ...lastName] = String(organization.authorName ?? '').split(' ');
  const administrator = {
    ...person,
    firstName,
    lastName: lastName.join(' '),
    mobileNumber: organization.authorMobileNumber,
    contactRole: contactRoles.administrator,
  };
  // The spread also carries uuid and registeredByIdentity, which the parameter type doesn't list.
  // The administrator is one shared object in loggedInUser and members, so an edit shows in both.
  return {
    ...newAccount,
    registrationType: registrationTypes.organisation,
    role: Number(organization.organizationType),
    accountType: accountTypes.organisationAdministrator,
    organization: { ...organization, id: randomUUID() },
    loggedInUser: administrator,
    members: [administrator],
  };
}

/** Prints the activation link of a new account to the log, because the mock back office sends no e-mails. */
function logActivationLink({ backOffice, origin }: Pick<ApiCall, 'backOffice' | 'origin'>, email: string) {
  // The code is stored under the e-mail address, so the address in the link must survive
  // unchanged. Encoding keeps a plus sign, for example, from being read as a space.
  const code = backOffice.oneTimeCodes.createCode(email);
  backOffice.log(
    `New account ${email}: open ${origin}/portal/activate?email=${encodeURIComponent(email)}&code=${code}`,
  );
}

export const authController = createController(AuthClient, {
  login({ backOffice, body }) {
    const account = backOffice.findAccountByEmail(body['userName']);
    // An unknown address and a wrong password get the same answer.
    if (!account || account.password !== body['password']) return { user_Status: 4, error: 'invalid_grant' };
    if (account.status !== accountStatus.active) return { user_Status: account.status };
    // Links the identity to the account once the password has matched and the account is active.
    // Later, getTokenForUAEPASS finds the account by this uuid.
    if (body['uuid']) account.uuid = String(body['uuid']);
    return { ...backOffice.sessions.createSession(account), user_Status: 0 };
  },

  createOTP({ backOffice, body }) {
    const account = backOffice.findAccountByEmail(body['email']);
    if (account) backOffice.oneTimeCodes.createCode(account.email);
    return { isSuccess: account !== undefined };
  },

  getOtpByEmail({ backOffice, body }) {
    return {
      email: String(body['email']),
      messageId: codeCheckIds[backOffice.oneTimeCodes.checkCode(body['email'], body['otp'])],
    };
  },

  loginByUaePass({ backOffice, body }) {
    const person = backOffice.identityProvider.redeemSignInCode(body['code']);
    if (!person) return {};
    // This token belongs to the identity provider and serves to read the profile in
    // obtainAuthenticatedUserInfo. It is not a session of the back office.
    return {
      access_Token: backOffice.identityProvider.createSignInCodeOrToken(person),
      token_Type: 'Bearer',
      expires_In: 3600,
    };
  },

  obtainAuthenticatedUserInfo({ backOffice, params }) {
    const person = backOffice.identityProvider.findProfileByToken(params.accessToken);
    if (!person) throw new HttpError(401);
    return person;
  },

  getTokenForUAEPASS({ backOffice, body }) {
    // Accounts without an identity have no uuid. Without the first check, a call that sends no
    // uuid would match the first of them.
    const account = backOffice.accounts.find(({ uuid }) => uuid !== undefined && uuid === body['uuid']);
    // The token may not be ready yet just after a registration, which the command identityPolls
    // simulates. The caller then gets an empty object instead of an error.
    if (!account || !backOffice.identityProvider.isAccessTokenReady(account)) return {};
    const isActive = account.status === accountStatus.active;
    return isActive ? backOffice.sessions.createSession(account) : {};
  },

  register(apiCall) {
    const { backOffice, body } = apiCall;
    const registration: Registration = {
      email: String(body['emailAddress'] ?? '').trim(),
      password: String(body['password'] ?? ''),
      contact: body['contact'] as Registration['contact'],
      organization: body['organization'] as Organization | undefined,
    };
    const errorMessage = getRegistrationError(apiCall, registration);
    if (errorMessage) return { isSuccess: false, errorMessage };

    const { email, contact } = registration;
    // The profile is looked up by the ID number without hyphens. If none matches, the account is
    // created like one without an identity.
    const identityProfile = contact?.uaepassContact
      ? backOffice.identityProvider.profiles.find(({ idn }) => idn === normalizeNumber(contact.idNumber))
      : undefined;
    const account = createAccount(registration, identityProfile);
    backOffice.accounts.push(account);
    if (account.status !== accountStatus.active) logActivationLink(apiCall, email);
    return { isSuccess: true, guid: (account.contact ?? account.loggedInUser)?.id };
  },

  addMemberToOrganization({ backOffice, signedInAccount, body }) {
    const { emiratesId: idNumber, ...member } = body as RecordData<ContactInfo>;
    const registeredPersons = backOffice.accounts.flatMap(getPersons);
    const isRegistered = registeredPersons.some(({ emailAddress }) => emailAddress === member.emailAddress);
    // Both refusals give the same error code, also when the account has no organisation.
    if (isRegistered || !signedInAccount.organization) return { isSuccess: false, errorMessage: 'emailAlreadyExist' };
    const newMember = { ...member, id: randomUUID(), idNumber, contactRole: contactRoles.member };
    signedInAccount.members.push(newMember);
    return { isSuccess: true, guid: newMember.id };
  },

  getDashboardContactsDetailsInfo: ({ signedInAccount }) => signedInAccount.members,

  getDashboardContactsDetailsInfoById: ({ signedInAccount, params }) =>
    getPersons(signedInAccount).find(({ id }) => id === params.contactId) ?? {},

  deleteOrganizationContactByContactId({ signedInAccount, params }) {
    const { members } = signedInAccount;
    const member = members.find(({ id }) => id === params.contactId);
    const isAdministrator = member?.contactRole === contactRoles.administrator;
    if (!member || isAdministrator) return false;
    // Removes the member from the account's own array, so the change lasts. The administrator
    // never gets here.
    members.splice(members.indexOf(member), 1);
    return true;
  },

  getAccountOrContactInfo: ({ signedInAccount }) => ({ ...signedInAccount, emailAddress: signedInAccount.email }),

  updateContact({ signedInAccount, body }) {
    const person = getPersons(signedInAccount).find(({ id }) => id === body['id']);
    // Changes the stored person in place; fields that the body leaves out keep their values.
    if (person) Object.assign(person, body);
    return { isSuccess: person !== undefined, guid: person?.id };
  },

  updateOrganization({ signedInAccount: { organization }, body }) {
    if (!organization || organization.id !== body['id']) return { isSuccess: false };
    // New documents are added to the existing ones: two stored and one sent make three. The merged
    // list is assigned last, because the body's own list would otherwise replace it.
    const documents = [...(organization.documents ?? []), ...((body['documents'] as string[] | undefined) ?? [])];
    Object.assign(organization, body, { documents });
    return { isSuccess: true, guid: organization.id };
  },

  updateOrganizationResponsibleContact({ signedInAccount: { organization }, body }) {
    if (organization) Object.assign(organization, body);
    return { isSuccess: organization !== undefined, guid: organization?.id };
  },

  getProvidedServices: (apiCall) => toRequestPage(findOwnRequests(apiCall, 'service'), apiCall.params),
  getProvidedCases: (apiCall) => toRequestPage(findOwnRequests(apiCall, 'case'), apiCall.params),
  // The request number works twice here: findOwnRequests uses it to add a demo request, then
  // filterRequests narrows the list by it.
  getFilterSubmittedServices: (apiCall) =>
    toRequestPage(filterRequests(findOwnRequests(apiCall, 'service'), apiCall.body), apiCall.params),
  getFilterSubmittedCase: (apiCall) =>
    toRequestPage(filterRequests(findOwnRequests(apiCall, 'case'), apiCall.body), apiCall.params),
  getProvidedServicesdashboard: (apiCall) => countByStatus(findOwnRequests(apiCall, 'service')),
  getProvidedServicesdashboardForCase: (apiCall) => countByStatus(findOwnRequests(apiCall, 'case')),
});
