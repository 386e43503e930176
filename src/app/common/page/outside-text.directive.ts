import { Directive, effect, ElementRef, inject, input, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { elementsOf, markupOf } from './markup';
import { OutsideLinksDirective } from './outside-links.directive';

/** A text that may hold markup, which the platform cleans. */
@Directive({ selector: '[appOutsideText]', host: { class: 'velmo-outside' } })
export class OutsideTextDirective extends OutsideLinksDirective {
  private readonly sanitizer = inject(DomSanitizer);

  readonly appOutsideText = input<string | null>();

  constructor() {
    super();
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
}
