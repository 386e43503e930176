import { Component, input, model } from '@angular/core';
import { IonLabel, IonSegment, IonSegmentButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';

export const CALENDAR_LABELS = ['forms.labels.useTheGregorianDate', 'forms.labels.useTheHijriDate'];

/** Row of tab buttons. The parent component shows the content for the selected tab. */
@Component({
  selector: 'app-choice-tabs',
  imports: [IonLabel, IonSegment, IonSegmentButton, TranslatePipe],
  template: `
    <!-- With the swipe gesture, scrolling the page could select the tab on which the finger started. -->
    <ion-segment
      [scrollable]="scrollable()"
      [swipeGesture]="false"
      [value]="index()"
      (ionChange)="index.set(+$event.detail.value!)"
    >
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
    /* Keeps each label on one line, because a second line would take up space on the screen permanently. */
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
