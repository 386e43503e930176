import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { DocumentRecord } from '../../api/shared';

/** Shows the first of the given files as a wide image, or nothing if there are no files. */
@Component({
  selector: 'app-cover',
  imports: [IonIcon],
  template: `
    @if (files()?.[0]?.downloadUrl; as url) {
      <img alt="" [src]="url" />
    }
    @if (isVideo()) {
      <ion-icon name="play-circle" aria-hidden="true" />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
    }
    :host(:not(:empty)) {
      aspect-ratio: 16 / 9;
      background: var(--ramadan-pink);
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
    ion-icon {
      position: absolute;
      inset: 0;
      margin: auto;
      color: #ffffff;
      font-size: 64px;
      filter: drop-shadow(0 0 8px rgb(0 0 0 / 60%));
    }
  `,
})
export class CoverComponent {
  readonly files = input<DocumentRecord[]>();
  readonly isVideo = input(false);
}
