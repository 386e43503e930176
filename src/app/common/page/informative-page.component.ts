import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { TranslatePipe } from '@ngx-translate/core';
import { HeaderWithBackarrowComponent } from '../chrome/header-with-backarrow.component';
import { LoadedDirective, LoadState } from './loaded.directive';

/** The frame of a page: its title above whatever it holds. */
@Component({
  selector: 'app-informative-page',
  imports: [HeaderWithBackarrowComponent, IonContent, IonHeader, LoadedDirective, TranslatePipe],
  // a browser would show the key of the title, and read it out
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
      /* in a grid Firefox prints the parts of a long page over each other */
      .velmo-page {
        display: flex;
        flex-direction: column;
      }
    }
  `,
})
export class InformativePageComponent {
  readonly title = input.required<string>();
  /** Nothing in the page takes the focus, so that it does itself: the keyboard scrolls only what has the focus. */
  readonly textOnly = input(false);
  /** What the page waits for. */
  readonly loader = input<LoadState<unknown>>();
}
