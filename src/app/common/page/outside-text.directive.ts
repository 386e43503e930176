import { afterRenderEffect, Directive, ElementRef, inject, input } from '@angular/core';
import { CommonService } from '../common.service';

/**
 * Text with markup, which the platform cleans. Its links into the app lead there as all others do; those of other sites
 * open in the in-app browser.
 */
@Directive({
  selector: '[appOutsideText]',
  host: { class: 'velmo-outside', '[innerHTML]': 'appOutsideText()', '(click)': 'openLink($event)' },
})
export class OutsideTextDirective {
  private readonly commonService = inject(CommonService);

  readonly appOutsideText = input<string>();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // a wide table scrolls by itself, and the keyboard scrolls only what has the focus
    afterRenderEffect(() => {
      if (this.appOutsideText()) host.querySelectorAll('table').forEach((table) => (table.tabIndex = 0));
    });
  }

  openLink(event: Event) {
    const link = (event.target as Element).closest('a');
    const leadsInside = link?.getAttribute('href')?.startsWith('#/');
    if (!link || !(leadsInside || link.protocol.startsWith('http'))) return;
    event.preventDefault();
    if (leadsInside) this.commonService.openNextPage(link.hash.slice(1));
    else this.commonService.openInAppBrowser(link.href);
  }
}
