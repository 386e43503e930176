import { AccountOrContactInfo } from '../../api/auth';

/** Account type of administrators, who manage an organisation and its members. */
const ADMINISTRATOR = '5';

export const isAdministratorAccount = (account?: AccountOrContactInfo | null) =>
  String(account?.accountType?.value) === ADMINISTRATOR;
