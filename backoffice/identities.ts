import { randomUUID } from 'node:crypto';
import type { Account } from './data/people';
import { identifier } from './text';

/** A person of the national digital identity, in the members of the app's record. */
export interface Identity {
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

const identity = (
  email: string,
  first: string,
  last: string,
  fullnameAR: string,
  idn: string,
  mobile: string,
  nationalityEN = 'ARE',
): Identity => ({
  uuid: identifier('identity', email),
  sub: identifier('identity', email),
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
export class Identities {
  readonly people = [
    identity('individual@example.com', 'Ahmed', 'Al Mansoori', 'أحمد المنصوري', '784198512345671', '0501234567'),
    identity('donor@example.com', 'Fatima', 'Al Hashimi', 'فاطمة الهاشمي', '784198812345672', '0501234568'),
    identity('newcomer@example.com', 'Hassan', 'Al Ali', 'حسن العلي', '784199012345673', '0507654321', 'JOR'),
    identity('visitor@example.com', 'Grace', 'Miller', 'غريس ميلر', '784199112345674', '0507654322', 'USA'),
  ];
  /** How often the app asks in vain for the token of an account that was just registered. */
  polls = 1;

  private readonly given = new Map<string, Identity>();
  private readonly asked = new Map<string, number>();

  /** A one-way code or token that stands for a person. */
  give(person: Identity) {
    const key = randomUUID().replaceAll('-', '');
    this.given.set(key, person);
    return key;
  }

  /** The person behind a code, which can be used once. */
  exchange(code: unknown) {
    const person = this.given.get(String(code));
    this.given.delete(String(code));
    return person;
  }

  person(token: string) {
    return this.given.get(token);
  }

  /** Whether a linked account is ready: one that was registered with the identity takes a few questions. */
  ready(account: Account) {
    if (!account.registeredByIdentity) return true;
    const count = this.asked.get(account.email) ?? 0;
    this.asked.set(account.email, count + 1);
    return count >= this.polls;
  }
}
