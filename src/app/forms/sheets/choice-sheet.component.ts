import { Component, inject, input, model } from '@angular/core';
import { IonPicker } from '@ionic/angular/ion-picker';
import { IonPickerColumn } from '@ionic/angular/ion-picker-column';
import { IonPickerColumnOption } from '@ionic/angular/ion-picker-column-option';
import { ModalController } from '@ionic/angular/modal-controller';
import { OptionItem } from '../../api/shared';
import { SheetComponent } from './sheet.component';

/** A wheel of choices. */
@Component({
  selector: 'app-choice-sheet',
  imports: [IonPicker, IonPickerColumn, IonPickerColumnOption, SheetComponent],
  template: `
    <app-sheet [title]="title()" (choose)="modals.dismiss(value())">
      <ion-picker>
        <ion-picker-column [ariaLabel]="title()" [value]="value()" (ionChange)="value.set($event.detail.value)">
          @for (option of options(); track option.value) {
            <ion-picker-column-option [value]="option.value">{{ option.label }}</ion-picker-column-option>
          }
        </ion-picker-column>
      </ion-picker>
    </app-sheet>
  `,
})
export class ChoiceSheetComponent {
  readonly title = input('');
  readonly options = input<OptionItem[]>([]);
  readonly value = model<OptionItem['value']>();

  protected readonly modals = inject(ModalController);
}
