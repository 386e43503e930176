import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';

/** The pages that visitors may need to sign in, for example because they have no account yet. */
const SIGN_IN_PAGES = ['sign-in', 'sign-in-uaepass', 'authstate', 'register', 'forget-password'];

/**
 * Remembers from which page a visitor has opened the sign-in, because only the form on this page may belong to the person
 * who signs in. The return URL does not prove this, because anyone can create a link with it.
 */
@Injectable({ providedIn: 'root' })
export class SignInOrigin {
  /** URL of the latest page that the visitor has opened, except for the sign-in pages. */
  url = '';
  /** Whether the visitor could not submit the form on this page without an account. */
  hasRequiredSignIn = false;

  constructor() {
    const router = inject(Router);
    let previousPageName = '';
    router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(() => {
      const [, pageName] = router.url.split(/[/?]/);
      // The app opens the home page if a sign-in at the identity provider fails. The visitor can try again from there.
      const hasSignInFailed = previousPageName === 'authstate' && pageName === 'home';
      previousPageName = pageName;
      if (SIGN_IN_PAGES.includes(pageName)) return;
      if (!hasSignInFailed) this.url = router.url;
      this.hasRequiredSignIn = false;
    });
  }
}
