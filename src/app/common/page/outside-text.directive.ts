import { Directive, effect, ElementRef, inject, input, SecurityContext } from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { TranslateService } from '@ngx-translate/core';
import { adaptContent, markLineDirections, toMarkup } from './markup';
import { HtmlLinksDirective } from './outside-links.directive';

/**
 * Shows a text that an editor of the back office has written, such as an answer or a sermon. It can contain HTML, which
 * Angular sanitizes. URLs and phone numbers become links. Names and titles need no directive, but only `{{ }}`.
 */
@Directive({ selector: '[appOutsideText]', host: { class: 'velmo-outside', dir: 'auto' } })
export class HtmlTextDirective extends HtmlLinksDirective {
  private readonly sanitizer = inject(DomSanitizer);

  readonly appOutsideText = input<string | null>();

  constructor() {
    super();
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const translate = inject(TranslateService);
    effect(() => {
      element.innerHTML = this.sanitize(toMarkup(this.appOutsideText()));
      const isArabicApp = translate.currentLang() === 'ar';
      // Must run first, because `adaptContent()` puts phone numbers at the beginning of a line into links.
      if (isArabicApp) markLineDirections(element);
      adaptContent(element);
    });
  }

  private sanitize(html: string): string {
    try {
      return this.sanitizer.sanitize(SecurityContext.HTML, html) ?? '';
    } catch {
      // The sanitizer throws an error for HTML that attacks it.
      return '';
    }
  }
}
