import { randomUUID } from 'node:crypto';
import { AuthClient, type ContactInfo } from '../../src/app/api/auth';
import { createController, HttpError, type ApiCall } from '../controller';
import type { Account, Organization, Person } from '../data/accounts';
import type { RecordData } from '../result-data';
import { countByStatus, getRequestSummary, isOwnedBy, paginate, statusCodes, type StoredRequest } from '../requests';
import { codeCheckIds } from '../sessions';

const getPersons = ({ contact, loggedInUser, members }: Account) =>
  [contact, loggedInUser, ...members].filter((person) => person !== undefined);

/**
 * The requests or tickets of the account, or of the organisation that it acts for. The known ones, which nobody has sent,
 * everybody finds by their whole number.
 */
const findOwnRequests = ({ backOffice, signedInAccount, body }: ApiCall, tickets: boolean) =>
  backOffice.requestStore.all.filter(
    (request) =>
      (request.service.entity === 'incident') === tickets &&
      (isOwnedBy(request, signedInAccount) || (!request.owner && request.number === body?.['requestNumber'])),
  );

const toRequestPage = (
  requests: StoredRequest[],
  { pageIndex, pageSize }: { pageIndex?: string; pageSize?: string },
) => ({
  ...paginate(requests.map(getRequestSummary), pageIndex, pageSize),
  ...countByStatus(requests),
});

const normalizeNumber = (number: unknown) =>
  String(number ?? '')
    .replaceAll('-', '')
    .toLowerCase();

const filterRequests = (requests: StoredRequest[], { requestStatus, requestNumber }: Record<string, unknown>) =>
  requests.filter(
    ({ number, state }) =>
      (!requestStatus || statusCodes[state] === String(requestStatus)) &&
      normalizeNumber(number).includes(normalizeNumber(requestNumber).trim()),
  );

export const authController = createController(AuthClient, {
  login({ backOffice, body }) {
    const account = backOffice.findAccount(body['userName']);
    if (!account || account.password !== body['password']) return { user_Status: 4, error: 'invalid_grant' };
    if (account.status !== 0) return { user_Status: account.status };
    if (body['uuid']) account.uuid = String(body['uuid']);
    return { ...backOffice.sessions.create(account), user_Status: 0 };
  },

  createOTP({ backOffice, body }) {
    const account = backOffice.findAccount(body['email']);
    if (account) backOffice.oneTimeCodes.issue(account.email);
    return { isSuccess: account !== undefined };
  },

  getOtpByEmail({ backOffice, body }) {
    return {
      email: String(body['email']),
      messageId: codeCheckIds[backOffice.oneTimeCodes.check(body['email'], body['otp'])],
    };
  },

  loginByUaePass({ backOffice, body }) {
    const person = backOffice.identityProvider.redeemCode(body['code']);
    return person
      ? { access_Token: backOffice.identityProvider.issueToken(person), token_Type: 'Bearer', expires_In: 3600 }
      : {};
  },

  obtainAuthenticatedUserInfo({ backOffice, params }) {
    const person = backOffice.identityProvider.findByToken(params.accessToken);
    if (!person) throw new HttpError(401);
    return person;
  },

  getTokenForUAEPASS({ backOffice, body }) {
    const account = backOffice.accounts.find(({ uuid }) => uuid !== undefined && uuid === body['uuid']);
    if (!account || !backOffice.identityProvider.isAccountReady(account)) return {};
    return account.status === 0 ? backOffice.sessions.create(account) : {};
  },

  register({ backOffice, body, origin }) {
    const email = String(body['emailAddress'] ?? '').trim();
    const contact = body['contact'] as (RecordData<ContactInfo> & { uaepassContact?: boolean }) | undefined;
    const organization = body['organization'] as Organization | undefined;
    if (backOffice.findAccount(email)) return { isSuccess: false, errorMessage: 'emailAlreadyExist' };
    const taken = backOffice.accounts.some(
      (account) => organization && account.organization?.department === organization.department,
    );
    if (taken) return { isSuccess: false, errorMessage: 'departmentAlreadyExist' };
    if (!email || !body['password'] || body['password'] !== body['confirmPassword'])
      return { isSuccess: false, errorMessage: 'invalidData' };

    const identity = contact?.uaepassContact
      ? backOffice.identityProvider.profiles.find(({ idn }) => idn === normalizeNumber(contact.idNumber))
      : undefined;
    const person: Person = { ...contact, id: randomUUID(), emailAddress: email };
    const account: Account = {
      email,
      password: String(body['password']),
      status: identity ? 0 : organization || contact?.isDonor ? 2 : 1,
      registrationType: organization ? 266990001 : 266990000,
      role: organization ? Number(organization.organizationType) : 266990005,
      accountType: organization ? '5' : '6',
      uuid: identity?.uuid,
      registeredByIdentity: identity !== undefined,
      members: [],
    };
    if (organization) {
      const [firstName, ...lastName] = String(organization.authorName ?? '').split(' ');
      account.organization = { ...organization, id: randomUUID() };
      account.loggedInUser = {
        ...person,
        firstName,
        lastName: lastName.join(' '),
        mobileNumber: organization.authorMobileNumber,
        contactRole: '5',
      };
      account.members.push(account.loggedInUser);
    } else account.contact = person;
    backOffice.accounts.push(account);
    if (account.status) {
      const code = backOffice.oneTimeCodes.issue(email);
      backOffice.log(
        `New account ${email}: open ${origin}/portal/activate?email=${encodeURIComponent(email)}&code=${code}`,
      );
    }
    return { isSuccess: true, guid: person.id };
  },

  addMemberToOrganization({ backOffice, signedInAccount, body }) {
    const { emiratesId: idNumber, ...member } = body as RecordData<ContactInfo>;
    const known = backOffice.accounts.flatMap(getPersons).some((person) => person.emailAddress === member.emailAddress);
    if (known || !signedInAccount.organization) return { isSuccess: false, errorMessage: 'emailAlreadyExist' };
    const person = { ...member, id: randomUUID(), idNumber, contactRole: '4' };
    signedInAccount.members.push(person);
    return { isSuccess: true, guid: person.id };
  },

  getDashboardContactsDetailsInfo: ({ signedInAccount }) => signedInAccount.members,

  getDashboardContactsDetailsInfoById: ({ signedInAccount, params }) =>
    getPersons(signedInAccount).find(({ id }) => id === params.contactId) ?? {},

  deleteOrganizationContactByContactId({ signedInAccount, params }) {
    const place = signedInAccount.members.findIndex(
      ({ id, contactRole }) => id === params.contactId && contactRole !== '5',
    );
    if (place < 0) return false;
    signedInAccount.members.splice(place, 1);
    return true;
  },

  getAccountOrContactInfo: ({ signedInAccount }) => ({ ...signedInAccount, emailAddress: signedInAccount.email }),

  updateContact({ signedInAccount, body }) {
    const person = getPersons(signedInAccount).find(({ id }) => id === body['id']);
    if (person) Object.assign(person, body);
    return { isSuccess: person !== undefined, guid: person?.id };
  },

  updateOrganization({ signedInAccount: { organization }, body }) {
    if (!organization || organization.id !== body['id']) return { isSuccess: false };
    const documents = [...(organization.documents ?? []), ...((body['documents'] as string[] | undefined) ?? [])];
    Object.assign(organization, body, { documents });
    return { isSuccess: true, guid: organization.id };
  },

  updateOrganizationResponsibleContact({ signedInAccount: { organization }, body }) {
    if (organization) Object.assign(organization, body);
    return { isSuccess: organization !== undefined, guid: organization?.id };
  },

  getProvidedServices: (apiCall) => toRequestPage(findOwnRequests(apiCall, false), apiCall.params),
  getProvidedCases: (apiCall) => toRequestPage(findOwnRequests(apiCall, true), apiCall.params),
  getFilterSubmittedServices: (apiCall) =>
    toRequestPage(filterRequests(findOwnRequests(apiCall, false), apiCall.body), apiCall.params),
  getFilterSubmittedCase: (apiCall) =>
    toRequestPage(filterRequests(findOwnRequests(apiCall, true), apiCall.body), apiCall.params),
  getProvidedServicesdashboard: (apiCall) => countByStatus(findOwnRequests(apiCall, false)),
  getProvidedServicesdashboardForCase: (apiCall) => countByStatus(findOwnRequests(apiCall, true)),
});
