import { record, text } from '../api/core';
import { INACTIVITY_TIMEOUT } from '../common/auth/inactivity';
import { storage } from '../common/storage';

/** A person whom the national digital identity knows, while no account of the department carries this identity. */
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
  /** The provider's code of three letters. */
  nationality: text(),
}) {}

/** What is told of a person, if anything is. */
export const nonEmptyText = (text?: string | null) => text?.trim() || undefined;

/** How a person is called in a sentence, whichever way it is written. */
export function getDisplayName(
  { fullnameAR, fullnameEN, email, idn }: Partial<IdentityProfile>,
  language: string | null,
) {
  const names = language === 'ar' ? [fullnameAR, fullnameEN] : [fullnameEN, fullnameAR];
  const displayName = [...names, email, idn].find(nonEmptyText) ?? '';
  return `\u2068${displayName}\u2069`;
}

const KEY = 'uaepassuserinfo';

/**
 * The profile waits here until an account is linked to it or registered with it: only for the person who brought it, so not in
 * another window, and not for long.
 */
export const pendingProfile = {
  get(): IdentityProfile | null {
    try {
      const { until, ...profile } = JSON.parse(storage.get(KEY) ?? '{}');
      return until > Date.now() ? IdentityProfile.fromJS(profile) : null;
    } catch {
      return null;
    }
  },
  set(profile: IdentityProfile) {
    const stored = JSON.stringify({ ...profile, until: Date.now() + INACTIVITY_TIMEOUT });
    storage.set(KEY, stored, { isTabOnly: true });
  },
  remove: () => storage.remove(KEY),
};
