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
    // an address without a protocol would take on that of the app, which is no page's on an iPhone
    const leadsElsewhere = /^(?!https?:)[a-z][a-z\d+-]*:/i.test(this.appSite());
    if (!leadsElsewhere) this.commonService.openInAppBrowser(this.appSite());
  }
}
