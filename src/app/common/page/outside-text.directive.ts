import { Directive, effect, ElementRef, inject, input, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { CommonService } from '../common.service';
import { elementsOf, markupOf } from './markup';

/**
 * A text that may hold markup, which the platform cleans. Its links into the app lead there as all others do; those of
 * other sites open in the in-app browser.
 */
@Directive({
  selector: '[appOutsideText]',
  host: { class: 'velmo-outside', '(click)': 'openLink($event)' },
})
export class OutsideTextDirective {
  private readonly commonService = inject(CommonService);
  private readonly sanitizer = inject(DomSanitizer);

  readonly appOutsideText = input<string | null>();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => host.replaceChildren(...this.read(this.appOutsideText())));
  }

  private read(typed?: string | null) {
    try {
      return elementsOf(this.sanitizer.sanitize(SecurityContext.HTML, markupOf(typed)) ?? '');
    } catch {
      // markup that was made to deceive the cleaner is shown as it was typed
      return [typed ?? ''];
    }
  }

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
