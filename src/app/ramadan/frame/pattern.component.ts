import { Component } from '@angular/core';

/** Domes and doorways along the lower edge of whatever holds them. */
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
