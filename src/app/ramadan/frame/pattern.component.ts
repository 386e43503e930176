import { Component } from '@angular/core';

/** Domes and doorways along the lower edge of whatever holds them. */
@Component({
  selector: 'app-pattern',
  template: `<img src="assets/images/ramdan-app/pattern.svg" alt="" />`,
  styles: `
    img {
      position: absolute;
      inset-inline: 0;
      inset-block-end: 0;
      width: 100%;
      height: 145px;
      object-fit: cover;
      object-position: bottom;
    }
    :host-context(.blackTheme) img {
      filter: grayscale(1);
      opacity: 0.12;
    }
  `,
})
export class PatternComponent {}
