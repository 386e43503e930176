import { people, type Account, type AccountName } from './data/people';
import { services } from './data/services';
import { Documents } from './documents';
import { Identities } from './identities';
import { Requests, states, type Service, type State } from './requests';
import { Codes, Sessions } from './sessions';

/** All that the department knows; a new office starts with the demo data. */
export class Office {
  readonly demo: Record<AccountName, Account> = people();
  readonly accounts: Account[] = Object.values(this.demo);
  readonly sessions = new Sessions();
  readonly codes = new Codes((message) => this.say(message));
  readonly identities = new Identities();
  readonly documents = new Documents();
  readonly requests = new Requests(this.documents);
  readonly surveys: object[] = [];
  readonly ratings: object[] = [];
  ramadan = false;

  /** `samples` holds what the stored requests of a service say. */
  constructor(
    readonly say: (message: string) => void,
    samples: Map<Service, Record<string, unknown>>,
  ) {
    const all: State[] = [...(Object.keys(states) as (keyof typeof states)[]), 'cancelled', 'renewed'];
    Object.values(services).forEach((service: Service, row) => {
      const sample = samples.get(service) ?? {};
      const store = (state: State, more: object, owner?: Account) => {
        const request = this.requests.create(service, sample, owner, more);
        const comment =
          state === 'returned' ? 'يرجى إرفاق نسخة أوضح من المستند. Please attach a clearer copy.' : undefined;
        this.requests.move(request, state, comment);
      };
      for (const state of all) {
        const number = `${service.code}-${state.toUpperCase()}`;
        store(state, { number, permitNumber: number });
      }
      service.applicants.forEach((name, column) => {
        const submitted = new Date(Date.now() - (row * 3 + column + 1) * 86400000);
        store(all[(row + column) % 8], { submitted }, this.demo[name]);
      });
    });
    this.requests.all.sort((one, other) => other.submitted.getTime() - one.submitted.getTime());
  }

  account(email: unknown) {
    return this.accounts.find((account) => account.email.toLowerCase() === String(email).trim().toLowerCase());
  }
}
