import { Directive, inject } from '@angular/core';
import { CommonService } from '../common.service';

/** A text with links: those into the app lead there as all others do, and other sites open in the in-app browser. */
@Directive({ selector: '[appOutsideLinks]', host: { '(click)': 'openLink($event)' } })
export class OutsideLinksDirective {
  private readonly commonService = inject(CommonService);

  openLink(event: Event) {
    const link = (event.target as Element).closest('a');
    const leadsInside = link?.getAttribute('href')?.startsWith('#/');
    if (!link || !(leadsInside || link.protocol.startsWith('http'))) return;
    event.preventDefault();
    if (!leadsInside) return void this.commonService.openInAppBrowser(link.href);
    link.closest('ion-modal')?.dismiss();
    this.commonService.openNextPage(link.hash.slice(1));
  }
}
