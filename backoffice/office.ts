import { initiatives, plots } from './data/offers';
import { people, type Account, type AccountName } from './data/people';
import { publications } from './data/publications';
import { Documents } from './documents';
import { HumanChecks } from './human-checks';
import { Identities } from './identities';
import { Requests } from './requests';
import { Codes, Sessions } from './sessions';
import { t, type Choice } from './text';

/** All that the department knows; a new office starts with the demo data. */
export class Office {
  readonly demo: Record<AccountName, Account> = people();
  readonly accounts: Account[] = Object.values(this.demo);
  readonly sessions = new Sessions();
  readonly codes = new Codes((message) => this.say(message));
  readonly identities = new Identities();
  readonly humanChecks = new HumanChecks();
  readonly documents = new Documents();
  readonly requests = new Requests(this.documents);
  readonly publications = publications();
  readonly surveys: object[] = [];
  readonly ratings: object[] = [];
  ramadan = false;
  /** The moment at which a test has stopped the office's clock. */
  stoppedAt?: Date;

  constructor(readonly say: (message: string) => void) {}

  get now(): Date {
    return this.stoppedAt ?? new Date();
  }

  /** A choice that stands in no list of the forms: an initiative, a plot of land, or an approved request. */
  choice(value: unknown): Choice | undefined {
    const initiative = initiatives.find((one) => one.value === value);
    const plot = plots.find(({ id }) => id === value);
    const request = this.requests.latest(value);
    const { nameOfAssociationCenterOrFoundation: charity, fullName: person } = request?.values ?? {};
    const name = plot?.landNumber ?? charity ?? person ?? request?.permitNumber;
    return initiative ?? (name ? { value: String(value), label: t(String(name), String(name)) } : undefined);
  }

  account(email: unknown) {
    return this.accounts.find((account) => account.email.toLowerCase() === String(email).trim().toLowerCase());
  }
}
