import { Directive, effect, ElementRef, inject, input } from '@angular/core';

/** Styles the inside of a kit component, which outside styles don't reach. */
@Directive({ selector: '[appAppShadowCss]' })
export class AppShadowCssDirective {
  readonly shadowCustomCss = input('');

  constructor() {
    const host: HTMLElement = inject(ElementRef).nativeElement;
    const style = host.ownerDocument.createElement('style');
    effect(() => {
      style.textContent = this.shadowCustomCss();
      (host.shadowRoot ?? host.attachShadow({ mode: 'open' })).append(style);
    });
  }
}
