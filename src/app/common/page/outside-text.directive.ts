import { Directive, effect, ElementRef, inject, input, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { toMarkup, toPageContent } from './markup';
import { HtmlLinksDirective } from './outside-links.directive';

/** Displays a text of the back office, which may contain HTML. Angular sanitizes the HTML first. */
@Directive({ selector: '[appOutsideText]', host: { class: 'velmo-outside' } })
export class HtmlTextDirective extends HtmlLinksDirective {
  private readonly sanitizer = inject(DomSanitizer);

  readonly appOutsideText = input<string | null>();

  constructor() {
    super();
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect(() => {
      const { childNodes, dir } = this.toSanitizedElements(this.appOutsideText());
      host.replaceChildren(...childNodes);
      host.dir = dir;
    });
  }

  private toSanitizedElements(html?: string | null) {
    try {
      return toPageContent(this.sanitizer.sanitize(SecurityContext.HTML, toMarkup(html)) ?? '');
    } catch {
      // The sanitizer throws an error for some malicious HTML. The app displays such HTML as plain text.
      const body = document.createElement('body');
      body.textContent = html ?? '';
      return body;
    }
  }
}
