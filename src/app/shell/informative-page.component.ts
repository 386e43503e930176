import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { TranslatePipe } from '@ngx-translate/core';
import { HeaderWithBackarrowComponent } from './chrome/header-with-backarrow.component';
import { SkeletonLoaderComponent } from './skeleton-loader.component';

/** The frame of a page: its title above whatever it holds. */
@Component({
  selector: 'app-informative-page',
  imports: [HeaderWithBackarrowComponent, IonContent, IonHeader, SkeletonLoaderComponent, TranslatePipe],
  template: `
    <ion-header><app-header-with-backarrow [title]="title() | translate" /></ion-header>
    <ion-content>
      @if (loading()) {
        <app-skeleton-loader type="information" />
      } @else {
        <div
          class="velmo-page"
          [attr.tabindex]="textOnly() ? 0 : null"
          [attr.role]="textOnly() ? 'region' : null"
          [attr.aria-label]="textOnly() ? (title() | translate) : null"
        >
          <ng-content />
        </div>
      }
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
  `,
})
export class InformativePageComponent {
  readonly title = input.required<string>();
  /** Nothing in the page takes the focus, so that it does itself: the keyboard scrolls only what has the focus. */
  readonly textOnly = input(false);
  /** Shows a placeholder instead. */
  readonly loading = input(false);
}
