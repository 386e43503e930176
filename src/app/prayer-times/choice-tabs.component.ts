import { Component, input, model } from '@angular/core';
import { IonLabel, IonSegment, IonSegmentButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';

/** The captions of several tabs, of which one is chosen; what a tab holds is up to the page. */
@Component({
  selector: 'app-choice-tabs',
  imports: [IonLabel, IonSegment, IonSegmentButton, TranslatePipe],
  template: `
    <ion-segment [scrollable]="scrollable()" [value]="index()" (ionChange)="index.set(+$event.detail.value!)">
      @for (label of labels(); track label) {
        <ion-segment-button [value]="$index">
          <ion-label>{{ label | translate }}</ion-label>
        </ion-segment-button>
      }
    </ion-segment>
  `,
  styles: `
    :host(.velmo-card) {
      margin-block-end: var(--velmo-space-4);
    }
    /* a second line would take its part of the screen for good */
    .segment-scrollable ion-label {
      max-width: none;
    }
  `,
})
export class ChoiceTabsComponent {
  readonly labels = input.required<readonly string[]>();
  readonly scrollable = input(false);
  readonly index = model(0);
}
