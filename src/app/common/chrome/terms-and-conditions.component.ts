/*
 * Passes the title to the modal header and the HTML text to the directive that fills the
 * scrollable page area. The area can take the keyboard focus, so that users without a pointer can
 * scroll it. The list style needs ::ng-deep, because elements inserted at runtime lack the scoping
 * attribute of this component.
 */
import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { HtmlTextDirective } from '../page/outside-text.directive';
import { ModelHeaderComponent } from './model-header.component';

/** Modal with the terms and conditions of a service. */
@Component({
  selector: 'app-terms-and-conditions',
  imports: [IonContent, ModelHeaderComponent, HtmlTextDirective],
  template: `
    <app-model-header [title]="title()" />
    <ion-content>
      <div
        class="velmo-page"
        role="region"
        tabindex="0"
        [attr.aria-label]="title()"
        [appOutsideText]="termsAndConsitions()"
      ></div>
    </ion-content>
  `,
  styles: `
    /* The numbers of a list stand outside its text and need additional space. */
    .velmo-page {
      padding-inline: calc(var(--velmo-side) + var(--velmo-space-2));
    }
    .velmo-page ::ng-deep ol {
      padding-inline: 15px;
    }
  `,
})
export class TermsAndConditionsComponent {
  /**
   * Used twice: as the visible heading and as the accessible name of the text region.
   */
  readonly title = input('');
  /** The terms and conditions as HTML. */
  readonly termsAndConsitions = input('');
}
