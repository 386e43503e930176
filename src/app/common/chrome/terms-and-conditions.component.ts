import { Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { OutsideTextDirective } from '../page/outside-text.directive';
import { ModelHeaderComponent } from './model-header.component';

/** The terms of a service, as a modal page. */
@Component({
  selector: 'app-terms-and-conditions',
  imports: [IonContent, ModelHeaderComponent, OutsideTextDirective],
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
    /* the numbers of a list hang over its edge */
    .velmo-page {
      padding-inline: calc(var(--velmo-side) + var(--velmo-space-2));
    }
    .velmo-page ::ng-deep ol {
      padding-inline: 15px;
    }
  `,
})
export class TermsAndConditionsComponent {
  readonly title = input('');
  /** Markup. */
  readonly termsAndConsitions = input('');
}
