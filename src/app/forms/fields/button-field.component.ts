/*
 * Shows a form entry that holds no value of its own: a block button that passes its click to a
 * callback from the field's props.
 */
import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { FieldType } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';

@Component({
  selector: 'app-button-field',
  imports: [IonButton, TranslatePipe],
  template: `
    <ion-button
      class="velmo-field"
      expand="block"
      fill="outline"
      [disabled]="props.disabled"
      (click)="runClickHandler($event)"
    >
      {{ props.label || ('forms.buttons.checkAvailability.label' | translate) }}
    </ion-button>
  `,
})
export class ButtonFieldComponent extends FieldType {
  protected runClickHandler(clickEvent: Event) {
    // Without an `onClick` callback the click does nothing.
    this.props['onClick']?.(clickEvent);
  }
}
