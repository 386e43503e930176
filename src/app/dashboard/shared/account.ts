import { AccountOrContactInfo } from '../../api/auth';

/** Type of the accounts that manage their organisation and its members. */
const ADMINISTRATOR = '5';

export const isAdministratorAccount = (account?: AccountOrContactInfo | null) =>
  String(account?.accountType?.value) === ADMINISTRATOR;
