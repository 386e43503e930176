import { AccountOrContactInfo } from '../../api/auth';

/** Accounts of this type administer their organisation: its record and its members. */
const ADMINISTRATOR = '5';

export const isAdministratorAccount = (account?: AccountOrContactInfo | null) =>
  String(account?.accountType?.value) === ADMINISTRATOR;
