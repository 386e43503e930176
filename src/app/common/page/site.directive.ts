import { computed, Directive, inject, input } from '@angular/core';
import { toWebUrl } from '../web-urls';
import { CommonService } from '../common.service';

/** Link with a URL from the back office. Completes the URL if its protocol or host is missing. */
@Directive({
  selector: 'a[appSite]',
  host: { '[attr.href]': 'url()', '(click)': 'onClick($event)' },
})
export class WebLinkDirective {
  private readonly commonService = inject(CommonService);

  readonly appSite = input.required<string>();
  protected readonly url = computed(() => toWebUrl(this.appSite()));

  onClick(event: Event) {
    if (!this.url()?.startsWith('http')) return;
    event.preventDefault();
    this.commonService.openInAppBrowser(this.url());
  }
}
