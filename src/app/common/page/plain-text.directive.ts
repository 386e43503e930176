import { Directive, effect, ElementRef, inject, input } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { getDirectionMark, toTextNodes } from './text-nodes';

/** Shows plain text with its lines and numbers in the right order, for example an address that a user has entered. */
@Directive({ selector: '[appPlainText]' })
export class PlainTextDirective {
  readonly appPlainText = input<string | number | null>();

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const translate = inject(TranslateService);
    effect(() => {
      const text = String(this.appPlainText() ?? '');
      const isArabicApp = translate.currentLang() === 'ar';
      const markedText = isArabicApp ? text.replace(/.+/g, (line) => getDirectionMark(line) + line) : text;
      element.replaceChildren(...toTextNodes(markedText));
    });
  }
}
