import { Component } from '@angular/core';

/** Decorative pattern of domes and doorways at the bottom of its parent element. */
@Component({
  selector: 'app-pattern',
  template: '',
  styles: `
    :host {
      position: absolute;
      inset: auto 0 0;
      height: 145px;
      background: url('../../../../public/assets/images/ramdan-app/pattern.svg') bottom / auto 100% repeat-x;
    }
    :host-context(.blackTheme) {
      filter: grayscale(1);
      opacity: 0.12;
    }
  `,
})
export class PatternComponent {}
