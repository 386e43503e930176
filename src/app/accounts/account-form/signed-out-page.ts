import { Directive, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { PageFocus } from '../../common/navigation/page-focus';
import { AccountPage } from './account-page';

/**
 * Base class of the pages on which visitors sign in, register or reset their password. Navigating to another page
 * clears the form, unless the visitor opens the page for forgotten passwords.
 */
@Directive()
export abstract class SignedOutPage extends AccountPage {
  constructor() {
    super();
    const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
    const pageFocus = inject(PageFocus);
    const [ownPath] = /^\/[\w-]+/.exec(inject(Router).url) ?? [''];
    const keepsForm = (url: string) => url.startsWith(ownPath) || url.startsWith('/forget-password');
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationEnd),
        filter(({ url }) => !keepsForm(url)),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.discardForm();
        if (page) pageFocus.forgetLastFocusedElement(page);
      });
    this.runAfterInactivity(() => this.clearPasswords());
  }

  /** Clears the form, because the next visitor on this device may be a different person. */
  protected discardForm() {
    this.resetForm();
  }

  /** Clears the passwords after 15 minutes of inactivity, because the visitor may have left the device. */
  protected clearPasswords() {
    this.formComponent()?.clearPasswords();
  }
}
