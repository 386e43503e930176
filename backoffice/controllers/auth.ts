import { randomUUID } from 'node:crypto';
import { AuthClient, type ContactInfo } from '../../src/app/api/auth';
import { controller, Failure, type Call } from '../call';
import type { Account, Organization, Person } from '../data/people';
import type { Entry } from '../entry';
import { isOf, page, statusCounts, summary, states, type StoredRequest } from '../requests';
import { codeAnswers } from '../sessions';

const persons = ({ contact, loggedInUser, members }: Account) =>
  [contact, loggedInUser, ...members].filter((person) => person !== undefined);

/**
 * The requests or tickets of the account, or of the organisation that it acts for. The known ones, which nobody has sent,
 * everybody finds by their whole number.
 */
const own = ({ office, signedIn, body }: Call, tickets: boolean) =>
  office.requests.all.filter(
    (request) =>
      (request.service.entity === 'incident') === tickets &&
      (isOf(request, signedIn) || (!request.owner && request.number === body?.['requestNumber'])),
  );

const listed = (requests: StoredRequest[], { pageIndex, pageSize }: { pageIndex?: string; pageSize?: string }) => ({
  ...page(requests.map(summary), pageIndex, pageSize),
  ...statusCounts(requests),
});

const digits = (number: unknown) =>
  String(number ?? '')
    .replaceAll('-', '')
    .toLowerCase();

const filtered = (requests: StoredRequest[], { requestStatus, requestNumber }: Record<string, unknown>) =>
  requests.filter(
    ({ number, state }) =>
      (!requestStatus || states[state] === String(requestStatus)) &&
      digits(number).includes(digits(requestNumber).trim()),
  );

export const authController = controller(AuthClient, {
  login({ office, body }) {
    const account = office.account(body['userName']);
    if (!account || account.password !== body['password']) return { user_Status: 4, error: 'invalid_grant' };
    if (account.status !== 0) return { user_Status: account.status };
    if (body['uuid']) account.uuid = String(body['uuid']);
    return { ...office.sessions.start(account), user_Status: 0 };
  },

  createOTP({ office, body }) {
    const account = office.account(body['email']);
    if (account) office.codes.issue(account.email);
    return { isSuccess: account !== undefined };
  },

  getOtpByEmail({ office, body }) {
    return { email: String(body['email']), messageId: codeAnswers[office.codes.check(body['email'], body['otp'])] };
  },

  loginByUaePass({ office, body }) {
    const person = office.identities.exchange(body['code']);
    return person ? { access_Token: office.identities.give(person), token_Type: 'Bearer', expires_In: 3600 } : {};
  },

  obtainAuthenticatedUserInfo({ office, values }) {
    const person = office.identities.person(values.accessToken);
    if (!person) throw new Failure(401);
    return person;
  },

  getTokenForUAEPASS({ office, body }) {
    const account = office.accounts.find(({ uuid }) => uuid !== undefined && uuid === body['uuid']);
    if (!account || !office.identities.ready(account)) return {};
    return account.status === 0 ? office.sessions.start(account) : {};
  },

  register({ office, body, host }) {
    const email = String(body['emailAddress'] ?? '').trim();
    const contact = body['contact'] as (Entry<ContactInfo> & { uaepassContact?: boolean }) | undefined;
    const organization = body['organization'] as Organization | undefined;
    if (office.account(email)) return { isSuccess: false, errorMessage: 'emailAlreadyExist' };
    const taken = office.accounts.some(
      (account) => organization && account.organization?.department === organization.department,
    );
    if (taken) return { isSuccess: false, errorMessage: 'departmentAlreadyExist' };
    if (!email || !body['password'] || body['password'] !== body['confirmPassword'])
      return { isSuccess: false, errorMessage: 'invalidData' };

    const identity = contact?.uaepassContact
      ? office.identities.people.find(({ idn }) => idn === digits(contact.idNumber))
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
    office.accounts.push(account);
    if (account.status) {
      const code = office.codes.issue(email);
      office.say(`New account ${email}: open ${host}/portal/activate?email=${encodeURIComponent(email)}&code=${code}`);
    }
    return { isSuccess: true, guid: person.id };
  },

  addMemberToOrganization({ office, signedIn, body }) {
    const { emiratesId: idNumber, ...member } = body as Entry<ContactInfo>;
    const known = office.accounts.flatMap(persons).some((person) => person.emailAddress === member.emailAddress);
    if (known || !signedIn.organization) return { isSuccess: false, errorMessage: 'emailAlreadyExist' };
    const person = { ...member, id: randomUUID(), idNumber, contactRole: '4' };
    signedIn.members.push(person);
    return { isSuccess: true, guid: person.id };
  },

  getDashboardContactsDetailsInfo: ({ signedIn }) => signedIn.members,

  getDashboardContactsDetailsInfoById: ({ signedIn, values }) =>
    persons(signedIn).find(({ id }) => id === values.contactId) ?? {},

  deleteOrganizationContactByContactId({ signedIn, values }) {
    const place = signedIn.members.findIndex(({ id, contactRole }) => id === values.contactId && contactRole !== '5');
    if (place < 0) return false;
    signedIn.members.splice(place, 1);
    return true;
  },

  getAccountOrContactInfo: ({ signedIn }) => ({ ...signedIn, emailAddress: signedIn.email }),

  updateContact({ signedIn, body }) {
    const person = persons(signedIn).find(({ id }) => id === body['id']);
    if (person) Object.assign(person, body);
    return { isSuccess: person !== undefined, guid: person?.id };
  },

  updateOrganization({ signedIn: { organization }, body }) {
    if (!organization || organization.id !== body['id']) return { isSuccess: false };
    const documents = [...(organization.documents ?? []), ...((body['documents'] as string[] | undefined) ?? [])];
    Object.assign(organization, body, { documents });
    return { isSuccess: true, guid: organization.id };
  },

  updateOrganizationResponsibleContact({ signedIn: { organization }, body }) {
    if (organization) Object.assign(organization, body);
    return { isSuccess: organization !== undefined, guid: organization?.id };
  },

  getProvidedServices: (call) => listed(own(call, false), call.values),
  getProvidedCases: (call) => listed(own(call, true), call.values),
  getFilterSubmittedServices: (call) => listed(filtered(own(call, false), call.body), call.values),
  getFilterSubmittedCase: (call) => listed(filtered(own(call, true), call.body), call.values),
  getProvidedServicesdashboard: (call) => statusCounts(own(call, false)),
  getProvidedServicesdashboardForCase: (call) => statusCounts(own(call, true)),
});
