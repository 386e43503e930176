import { Directive, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { AppLocationStrategy } from '../../common/navigation/app-location-strategy';
import { PageFocus } from '../../common/navigation/page-focus';
import { AccountPage } from './account-page';

/**
 * A page on the way into an account. It waits for nobody: what was typed there is gone once it is left, be it by a step, and
 * passwords also after fifteen idle minutes. A look at the page for a forgotten password is no leaving.
 */
@Directive()
export abstract class SignedOutPage extends AccountPage {
  constructor() {
    super();
    const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
    const pageFocus = inject(PageFocus);
    const [ownPath] = /^\/[\w-]+/.exec(inject(AppLocationStrategy).visibleEntry.url) ?? [''];
    const keepsForm = (url: string) => url.startsWith(ownPath) || url.startsWith('/forget-password');
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationEnd),
        filter(({ url }) => !keepsForm(url)),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.discardForm();
        if (page) pageFocus.clearLastFocus(page);
      });
    this.onInactivity(() => this.clearPasswords());
  }

  /** Whoever comes next is somebody else. */
  protected discardForm() {
    this.resetForm();
  }

  /** Whoever has typed them may have gone. */
  protected clearPasswords() {
    this.formComponent()?.clearPasswords();
  }
}
