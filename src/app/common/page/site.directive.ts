import { computed, Directive, inject, input } from '@angular/core';
import { addressOf } from '../addresses';
import { CommonService } from '../common.service';

/** A link that somebody has typed. A page of somebody else's opens in the in-app browser. */
@Directive({
  selector: 'a[appSite]',
  host: { '[attr.href]': 'address()', '(click)': 'open($event)' },
})
export class SiteDirective {
  private readonly commonService = inject(CommonService);

  readonly appSite = input.required<string>();
  protected readonly address = computed(() => addressOf(this.appSite()));

  open(event: Event) {
    if (!this.address()?.startsWith('http')) return;
    event.preventDefault();
    this.commonService.openInAppBrowser(this.address());
  }
}
