import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DocumentRecord } from '../api/shared';

/** The first file of a kind of document, as a picture; nothing when there is none. */
@Component({
  selector: 'app-picture',
  imports: [TranslatePipe],
  template: `
    @if (files()?.[0]?.downloadUrl; as url) {
      @if (labelKey(); as key) {
        <span class="velmo-unseen">{{ key | translate }}</span>
      }
      <img [src]="url" [style.max-width.px]="size()" [height]="size()" [alt]="alt() | translate" />
    }
  `,
  styles: `
    img {
      display: block;
      width: auto;
      border-radius: var(--velmo-radius-sm);
      object-fit: contain;
    }
  `,
  // what stands beside several pictures begins at the same place
  host: { '[style.min-width.px]': 'size()' },
})
export class PictureComponent {
  readonly files = input<DocumentRecord[]>();
  /** The key of the text that stands for the picture. */
  readonly alt = input.required<string>();
  readonly size = input(100);
  /** The key of a text above the picture. */
  readonly labelKey = input<string>();
}
