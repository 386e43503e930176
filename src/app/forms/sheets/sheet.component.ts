import { Component, inject, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';

/** The frame of a wheel: a title, the wheel, and what to do with it. */
@Component({
  selector: 'app-sheet',
  imports: [IonButton, TranslatePipe],
  template: `
    <div class="velmo-sheet-body">
      <h2>{{ title() }}</h2>
      <ng-content />
      <ion-button expand="block" (click)="choose.emit()">{{ 'forms.buttons.select.label' | translate }}</ion-button>
      <ion-button expand="block" fill="clear" (click)="modals.dismiss()">
        {{ 'forms.buttons.cancel.label' | translate }}
      </ion-button>
    </div>
  `,
})
export class SheetComponent {
  readonly title = input.required<string>();
  readonly choose = output();

  protected readonly modals = inject(ModalController);
}
