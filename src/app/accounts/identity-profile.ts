import { record, text } from '../api/core';

/** Profile of a user who has signed in with the national digital identity, but has no linked account yet. */
export class IdentityProfile extends record({
  firstnameEN: text(),
  fullnameAR: text(),
  fullnameEN: text(),
  lastnameEN: text(),
  email: text(),
  idn: text(),
  gender: text(),
  mobile: text(),
  homeAddressMobilePhoneNumber: text(),
  homeAddressPOBox: text(),
  photo: text(),
  homeAddressAreaDescriptionAR: text(),
  homeAddressAreaDescriptionEN: text(),
  passportCountryDescriptionAR: text(),
  passportCountryDescriptionEN: text(),
  homeAddressEmirateDescriptionAR: text(),
  homeAddressEmirateDescriptionEN: text(),
  uuid: text(),
  /** Country code with three letters, such as "JOR". */
  nationality: text(),
}) {}

/** Returns the trimmed text, or `undefined` if it is empty. */
export const nonEmptyText = (text?: string | null) => text?.trim() || undefined;

/**
 * Returns the user's name in the given language. If it is missing, returns the name in the other language, the email
 * address or the ID number.
 */
export function getDisplayName(
  { fullnameAR, fullnameEN, email, idn }: Partial<IdentityProfile>,
  language: string | null,
) {
  const names = language === 'ar' ? [fullnameAR, fullnameEN] : [fullnameEN, fullnameAR];
  const displayName = [...names, email, idn].find(nonEmptyText) ?? '';
  // The Unicode isolate characters prevent the name from changing the text direction of the surrounding sentence.
  return `\u2068${displayName}\u2069`;
}
