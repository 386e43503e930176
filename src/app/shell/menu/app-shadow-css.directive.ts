import { Directive, effect, ElementRef, inject, input } from '@angular/core';

/** Adds CSS to the shadow DOM of an Ionic component, which global styles cannot reach. */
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
