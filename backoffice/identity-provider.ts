import { randomUUID } from 'node:crypto';
import type { Account } from './data/accounts';
import { createStableId } from './text';

/** A person of the national digital identity, in the members of the app's record. */
export interface IdentityProfile {
  uuid: string;
  email: string;
  firstnameEN: string;
  lastnameEN: string;
  fullnameAR: string;
  idn: string;
  mobile: string;
  nationalityEN: string;
  [member: string]: string;
}

const createProfile = (
  email: string,
  first: string,
  last: string,
  fullnameAR: string,
  idn: string,
  mobile: string,
  nationalityEN = 'ARE',
): IdentityProfile => ({
  uuid: createStableId('identity', email),
  sub: createStableId('identity', email),
  email,
  firstnameEN: first,
  lastnameEN: last,
  fullnameEN: `${first} ${last}`,
  fullnameAR,
  idn,
  mobile,
  nationalityEN,
  gender: 'Male',
  userType: 'SOP3',
  homeAddressEmirateDescriptionEN: 'Karsa',
  homeAddressEmirateDescriptionAR: 'كارسا',
});

/** The national digital identity: who can sign in there, and the codes and tokens that it gave. */
export class IdentityProvider {
  readonly profiles = [
    createProfile('individual@example.com', 'Ahmed', 'Al Mansoori', 'أحمد المنصوري', '784198512345671', '0501234567'),
    createProfile('donor@example.com', 'Fatima', 'Al Hashimi', 'فاطمة الهاشمي', '784198812345672', '0501234568'),
    createProfile('newcomer@example.com', 'Hassan', 'Al Ali', 'حسن العلي', '784199012345673', '0507654321', 'JOR'),
    createProfile('visitor@example.com', 'Grace', 'Miller', 'غريس ميلر', '784199112345674', '0507654322', 'USA'),
  ];
  /** How often the app asks in vain for the token of an account that was just registered. */
  pendingPolls = 1;

  private readonly profilesByToken = new Map<string, IdentityProfile>();
  private readonly tokenRequestCounts = new Map<string, number>();

  /** A one-way code or token that stands for a person. */
  issueToken(person: IdentityProfile) {
    const key = randomUUID().replaceAll('-', '');
    this.profilesByToken.set(key, person);
    return key;
  }

  /** The person behind a code, which can be used once. */
  redeemCode(code: unknown) {
    const person = this.profilesByToken.get(String(code));
    this.profilesByToken.delete(String(code));
    return person;
  }

  findByToken(token: string) {
    return this.profilesByToken.get(token);
  }

  /** Whether a linked account is ready: one that was registered with the identity takes a few questions. */
  isAccountReady(account: Account) {
    if (!account.registeredByIdentity) return true;
    const previousPolls = this.tokenRequestCounts.get(account.email) ?? 0;
    this.tokenRequestCounts.set(account.email, previousPolls + 1);
    return previousPolls >= this.pendingPolls;
  }
}
