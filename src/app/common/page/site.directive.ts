import { Directive, inject, input } from '@angular/core';
import { CommonService } from '../common.service';

/** A link to somebody else's page, which opens in the in-app browser. */
@Directive({
  selector: 'a[appSite]',
  host: { '[href]': 'appSite()', '(click)': 'open($event)' },
})
export class SiteDirective {
  private readonly commonService = inject(CommonService);

  readonly appSite = input.required<string>();

  open(event: Event) {
    event.preventDefault();
    const { protocol } = event.currentTarget as HTMLAnchorElement;
    if (protocol.startsWith('http')) this.commonService.openInAppBrowser(this.appSite());
  }
}
