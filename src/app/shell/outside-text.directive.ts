import { Directive, inject, input } from '@angular/core';
import { CommonService } from './common.service';

/**
 * Text with markup, which the platform cleans. Its links into the app lead there as all others do; those of other sites
 * open in the in-app browser.
 */
@Directive({
  selector: '[appOutsideText]',
  host: { '[innerHTML]': 'appOutsideText()', '(click)': 'openLink($event)' },
})
export class OutsideTextDirective {
  private readonly commonService = inject(CommonService);

  readonly appOutsideText = input<string>();

  openLink(event: Event) {
    const link = (event.target as Element).closest('a');
    if (!link?.protocol.startsWith('http')) return;
    event.preventDefault();
    if (link.getAttribute('href')?.startsWith('#/')) this.commonService.openNextPage(link.hash.slice(1));
    else this.commonService.openInAppBrowser(link.href);
  }
}
