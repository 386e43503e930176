import { inject, Injectable } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { Drafts } from '../navigation/drafts';

/** The pages that visitors may need to sign in, for example because they have no account yet. */
const SIGN_IN_PAGES = ['sign-in', 'sign-in-uaepass', 'authstate', 'register', 'forget-password'];

/**
 * Remembers from which page a visitor has opened the sign-in, because only the form on this page may belong to the person
 * who signs in. The return URL does not prove this, because anyone can create a link with it.
 */
@Injectable({ providedIn: 'root' })
export class SignInOrigin {
  private readonly drafts = inject(Drafts);

  /** URL of the latest page that the visitor has opened, except for the sign-in pages. */
  private url = '';
  /** Whether the visitor could not submit the form on this page without an account. */
  hasRequiredSignIn = false;

  constructor() {
    const router = inject(Router);
    router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(() => {
      const [, pageName] = router.url.split(/[/?]/);
      if (SIGN_IN_PAGES.includes(pageName)) return;
      this.url = router.url;
      this.hasRequiredSignIn = false;
    });
  }

  /** URL of the unsaved form from which the visitor has opened the sign-in. Undefined if there is none. */
  get formUrl(): string | undefined {
    return this.drafts.hasVisitorInput(this.url) ? this.url : undefined;
  }
}
