import { Directive, inject, input } from '@angular/core';
import { CommonService } from './common.service';

/** Text with markup of the back office: the platform cleans it, and its links open in the in-app browser. */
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
    this.commonService.openInAppBrowser(link.href);
  }
}
