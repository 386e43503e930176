import { record, text } from '../api/core';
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

const KEY = 'uaepassuserinfo';

/** The profile waits here until an account is linked to it or registered with it. */
export const waitingProfile = {
  get(): IdentityProfile | null {
    try {
      const stored: unknown = JSON.parse(storage.get(KEY) ?? 'null');
      return stored ? IdentityProfile.fromJS(stored) : null;
    } catch {
      return null;
    }
  },
  set: (profile: IdentityProfile) => storage.set(KEY, JSON.stringify(profile)),
  remove: () => storage.remove(KEY),
};
