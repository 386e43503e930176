import { initiatives, plots } from './data/offers';
import { createDemoAccounts, type Account, type AccountName } from './data/accounts';
import { publications } from './data/publications';
import { DocumentStore } from './documents';
import { Captchas } from './captchas';
import { IdentityProvider } from './identity-provider';
import { RequestStore } from './requests';
import { OneTimeCodes, Sessions } from './sessions';
import { t, type Option } from './text';

/** A mock of the department's back office. It keeps all data in memory and starts with the demo data. */
export class BackOffice {
  readonly demoAccounts: Record<AccountName, Account> = createDemoAccounts();
  readonly accounts: Account[] = Object.values(this.demoAccounts);
  readonly sessions = new Sessions();
  readonly oneTimeCodes = new OneTimeCodes((message) => this.log(message));
  readonly identityProvider = new IdentityProvider();
  readonly captchas = new Captchas();
  readonly documentStore = new DocumentStore();
  readonly requestStore = new RequestStore(this.documentStore);
  readonly publications = publications();
  readonly surveys: object[] = [];
  readonly ratings: object[] = [];
  isRamadanPublished = false;
  /** The current time in a test. If it is undefined, the back office uses the system time. */
  fixedTime?: Date;

  constructor(readonly log: (message: string) => void) {}

  get currentTime(): Date {
    return this.fixedTime ?? new Date();
  }

  /** Finds an initiative, a plot of land or a service request by its ID, and returns it as an option with its name. */
  findRecordAsOption(recordId: unknown): Option | undefined {
    const initiative = initiatives.find(({ value }) => value === recordId);
    if (initiative) return initiative;
    const plot = plots.find(({ id }) => id === recordId);
    const name = plot?.landNumber ?? this.getRequestLabel(recordId);
    return name ? { value: String(recordId), label: t(String(name), String(name)) } : undefined;
  }

  private getRequestLabel(requestId: unknown) {
    const request = this.requestStore.findLatestRequestForSamePermit(requestId);
    const { nameOfAssociationCenterOrFoundation: charityName, fullName: applicantName } = request?.values ?? {};
    return charityName ?? applicantName ?? request?.permitNumber;
  }

  findAccountByEmail(email: unknown) {
    return this.accounts.find((account) => account.email.toLowerCase() === String(email).trim().toLowerCase());
  }
}
