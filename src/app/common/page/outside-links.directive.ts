import { Directive, inject } from '@angular/core';
import { CommonService } from '../common.service';

/**
 * Handles clicks on links in an HTML text. Links to pages of the app use the router, other links open in the in-app
 * browser.
 */
@Directive({ selector: '[appOutsideLinks]', host: { '(click)': 'onClick($event)' } })
export class HtmlLinksDirective {
  private readonly commonService = inject(CommonService);

  onClick(event: Event) {
    const link = (event.target as Element).closest('a');
    // A text can also be inside a link, for example in a card. This link works without the directive.
    const isAroundText = link?.contains(event.currentTarget as Node);
    if (!link || isAroundText) return;
    // A click on a link in the text must not open the link around the text, too.
    event.stopPropagation();
    const isAppLink = !!link.getAttribute('href')?.startsWith('#/');
    const isWebLink = link.protocol.startsWith('http');
    if (isAppLink) {
      event.preventDefault();
      link.closest('ion-modal')?.dismiss();
      this.commonService.openNextPage(link.hash.slice(1));
    } else if (isWebLink) {
      event.preventDefault();
      this.commonService.openInAppBrowser(link.href);
    }
  }
}
