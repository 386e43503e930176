import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { DocumentRecord } from '../../api/shared';

/**
 * Shows the first of the given files as an image. In lists, all images have the same height. With the class `full-size`,
 * the height depends on the image.
 */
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
      background: var(--tone);
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: contain;
    }
    :host(.full-size) {
      aspect-ratio: auto;
    }
    :host(.full-size) img {
      height: auto;
      /* The title below the image stays visible on a computer. */
      max-height: 70vh;
      /* Reserves the space of a wide image until the image has loaded. */
      aspect-ratio: auto 16 / 9;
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
