import { Directive, ElementRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter } from 'rxjs';
import { AppLocation } from '../../common/navigation/app-location';
import { PageAnnouncer } from '../../common/navigation/page-announcer';
import { AccountPage } from './account-page';

/**
 * A page on the way into an account. It waits for nobody: what was typed there is gone once it is left, be it by a step, and
 * passwords also after fifteen idle minutes. A look at the page for a forgotten password is no leaving.
 */
@Directive()
export abstract class DoorPage extends AccountPage {
  constructor() {
    super();
    const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
    const announcer = inject(PageAnnouncer);
    const [own] = /^\/[\w-]+/.exec(inject(AppLocation).shown.address) ?? [''];
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationEnd),
        filter(({ url }) => ![own, '/forget-password'].some((door) => url.startsWith(door))),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        this.forget();
        if (page) announcer.forget(page);
      });
    this.whenAbandoned(() => this.forgetPasswords());
  }

  /** Whoever comes next is somebody else. */
  protected forget() {
    this.resetForm();
  }

  /** Whoever has typed them may have gone. */
  protected forgetPasswords() {
    this.drawnForm()?.forgetPasswords();
  }
}
