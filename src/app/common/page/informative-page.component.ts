import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { TranslatePipe } from '@ngx-translate/core';
import { HeaderWithBackarrowComponent } from '../chrome/header-with-backarrow.component';
import { LoadedDirective, LoadState } from './loaded.directive';

/** Layout of a page with a header, a title and content. Shows a placeholder while the data is loading. */
@Component({
  selector: 'app-informative-page',
  imports: [HeaderWithBackarrowComponent, IonContent, IonHeader, LoadedDirective, TranslatePipe],
  // Removes the `title` attribute, because the browser would display the translation key as a tooltip.
  host: { '[attr.title]': 'null' },
  template: `
    <ion-header><app-header-with-backarrow [title]="title() | translate" /></ion-header>
    <ion-content>
      <div
        *appLoaded="loader()"
        class="velmo-page"
        [attr.tabindex]="textOnly() ? 0 : null"
        [attr.role]="textOnly() ? 'region' : null"
        [attr.aria-label]="textOnly() ? (title() | translate) : null"
      >
        @if (loader()?.value() === null) {
          <p class="velmo-card velmo-empty" role="status">{{ 'not-found.noItemsFound' | translate }}</p>
        } @else {
          <ng-content />
        }
      </div>
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
    .velmo-page {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: var(--velmo-space-4);
    }
    @media print {
      /* Firefox prints the elements of a long grid on top of each other. */
      .velmo-page {
        display: flex;
        flex-direction: column;
      }
    }
  `,
})
export class InformativePageComponent {
  readonly title = input.required<string>();
  /**
   * Whether the page contains only text. Such a page must be focusable, so that the user can scroll it with the
   * keyboard.
   */
  readonly textOnly = input(false);
  /** The loader of the page data, if any. */
  readonly loader = input<LoadState<unknown>>();
}
