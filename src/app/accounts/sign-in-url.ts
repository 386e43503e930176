import { storage } from '../common/storage';

/** The page for which somebody was asked to sign in. The sign-in leaves it here for all ways into an account. */
export const getReturnUrl = () => storage.get('uaepassSource');

/** The sign-in, which leads on to that page. */
export function getSignInUrl(): string {
  const returnUrl = getReturnUrl();
  return returnUrl ? `/sign-in?Source=${encodeURIComponent(returnUrl)}` : '/sign-in';
}
