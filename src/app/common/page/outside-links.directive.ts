import { Directive, inject } from '@angular/core';
import { CommonService } from '../common.service';

/** A text with links: those into the app lead there as all others do, and other sites open in the in-app browser. */
@Directive({ selector: '[appOutsideLinks]', host: { '(click)': 'onClick($event)' } })
export class OutsideLinksDirective {
  private readonly commonService = inject(CommonService);

  onClick(event: Event) {
    const link = (event.target as Element).closest('a');
    const isAppLink = link?.getAttribute('href')?.startsWith('#/');
    if (!link || !(isAppLink || link.protocol.startsWith('http'))) return;
    event.preventDefault();
    if (!isAppLink) return void this.commonService.openInAppBrowser(link.href);
    link.closest('ion-modal')?.dismiss();
    this.commonService.openNextPage(link.hash.slice(1));
  }
}
