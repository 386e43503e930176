import { randomUUID } from 'node:crypto';
import type { Account } from './data/accounts';
import { createStableId } from './text';

/** The personal data of a user at the national digital identity, in the format of its API. */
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

/** A mock of the national digital identity, with which users sign in. */
export class IdentityProvider {
  readonly profiles = [
    createProfile('individual@example.com', 'Ahmed', 'Al Mansoori', 'أحمد المنصوري', '784198512345671', '971501234567'),
    createProfile('donor@example.com', 'Fatima', 'Al Hashimi', 'فاطمة الهاشمي', '784198812345672', '971501234568'),
    createProfile('newcomer@example.com', 'Hassan', 'Al Ali', 'حسن العلي', '784199012345673', '971507654321', 'JOR'),
    createProfile('visitor@example.com', 'Grace', 'Miller', 'غريس ميلر', '784199112345674', '971507654322', 'USA'),
  ];
  /**
   * The number of failed requests for an access token before the first one succeeds, after a registration with the
   * national digital identity.
   */
  failedTokenRequestCount = 1;

  private readonly profilesByToken = new Map<string, IdentityProfile>();
  private readonly tokenRequestCounts = new Map<string, number>();

  /** Creates a sign-in code or an access token for a person. */
  createSignInCodeOrToken(profile: IdentityProfile) {
    const token = randomUUID().replaceAll('-', '');
    this.profilesByToken.set(token, profile);
    return token;
  }

  /** Returns the person to whom a sign-in code belongs, and invalidates the code. */
  redeemSignInCode(signInCode: unknown) {
    const profile = this.profilesByToken.get(String(signInCode));
    this.profilesByToken.delete(String(signInCode));
    return profile;
  }

  findProfileByToken(accessToken: string) {
    return this.profilesByToken.get(accessToken);
  }

  /**
   * Whether the app can get an access token for an account. After a registration with the national digital identity,
   * the first attempts fail.
   */
  isAccessTokenReady(account: Account) {
    if (!account.registeredByIdentity) return true;
    const previousAttempts = this.tokenRequestCounts.get(account.email) ?? 0;
    this.tokenRequestCounts.set(account.email, previousAttempts + 1);
    return previousAttempts >= this.failedTokenRequestCount;
  }
}
