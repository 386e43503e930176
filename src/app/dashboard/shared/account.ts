import { AccountOrContactInfo, ContactInfo } from '../../api/auth';

/** Accounts of this type administer their organisation: its record and its members. */
const ADMINISTRATOR = '5';

export const isAdministrated = (account?: AccountOrContactInfo | null) =>
  String(account?.accountType?.value) === ADMINISTRATOR;

export const fullName = (person?: ContactInfo) => [person?.firstName, person?.lastName].filter(Boolean).join(' ');
