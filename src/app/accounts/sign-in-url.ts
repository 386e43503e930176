import { storage } from '../common/storage';

/** Returns the URL of the page to open after the sign-in, if any. */
export const getReturnUrl = () => storage.get('uaepassSource');

/** Returns the URL of the sign-in page, with the return URL as a query parameter. */
export function getSignInUrl(): string {
  const returnUrl = getReturnUrl();
  return returnUrl ? `/sign-in?Source=${encodeURIComponent(returnUrl)}` : '/sign-in';
}
