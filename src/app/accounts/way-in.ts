import { storage } from '../common/storage';

/** The page for which somebody was asked to sign in. The sign-in leaves it here for all ways into an account. */
export const wantedPage = () => storage.get('uaepassSource');

/** The sign-in, which leads on to that page. */
export function signIn(): string {
  const wanted = wantedPage();
  return wanted ? `/sign-in?Source=${encodeURIComponent(wanted)}` : '/sign-in';
}
