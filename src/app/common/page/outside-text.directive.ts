import { Directive, effect, ElementRef, inject, input, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { toMarkup, toPageContent } from './markup';
import { OutsideLinksDirective } from './outside-links.directive';

/** A text that may hold markup, which the platform cleans. */
@Directive({ selector: '[appOutsideText]', host: { class: 'velmo-outside' } })
export class OutsideTextDirective extends OutsideLinksDirective {
  private readonly sanitizer = inject(DomSanitizer);

  readonly appOutsideText = input<string | null>();

  constructor() {
    super();
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      const { childNodes, dir } = this.toContent(this.appOutsideText());
      host.replaceChildren(...childNodes);
      host.dir = dir;
    });
  }

  private toContent(typed?: string | null) {
    try {
      return toPageContent(this.sanitizer.sanitize(SecurityContext.HTML, toMarkup(typed)) ?? '');
    } catch {
      // markup that was made to deceive the cleaner is shown as it was typed
      const body = document.createElement('body');
      body.textContent = typed ?? '';
      return body;
    }
  }
}
