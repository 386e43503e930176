import { Component, input } from '@angular/core';

/** Logo at the top of a Ramadan page. */
@Component({
  selector: 'app-logo-container',
  template: `
    @if (logo(); as logo) {
      <img alt="" [src]="logo" />
    }
  `,
  styles: `
    img {
      display: block;
      height: 105px;
      margin: 0 auto 3rem;
    }
    :host-context(.blackTheme) img {
      filter: grayscale(1) invert(1);
    }
  `,
})
export class LogoContainerComponent {
  readonly logo = input('');
}
