import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DocumentRecord } from '../api/shared';

/** Shows the first of the given files as an image, or nothing if there are no files. */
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
  // Reserves the full width, so that the texts beside narrow and wide images are aligned.
  host: { '[style.min-width.px]': 'size()' },
})
export class PictureComponent {
  readonly files = input<DocumentRecord[]>();
  /** Translation key of the image's alternative text. */
  readonly alt = input.required<string>();
  readonly size = input(100);
  /** Translation key of a label that only screen readers read. */
  readonly labelKey = input<string>();
}
