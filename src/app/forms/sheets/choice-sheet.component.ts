import { Component, inject, input, model } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { SheetComponent } from './sheet.component';
import { WheelComponent } from './wheel.component';

/** A wheel of choices. */
@Component({
  selector: 'app-choice-sheet',
  imports: [IonButton, SheetComponent, TranslatePipe, WheelComponent],
  template: `
    <app-sheet [title]="title()" [value]="value">
      <app-wheel [label]="title()" [options]="options()" [value]="value()" (turned)="value.set($event)" />
      @if (clear()) {
        <ion-button expand="block" fill="clear" (click)="modals.dismiss(null)">
          {{ 'forms.buttons.clear.label' | translate }}
        </ion-button>
      }
    </app-sheet>
  `,
})
export class ChoiceSheetComponent {
  readonly title = input('');
  readonly options = input<OptionItem[]>([]);
  readonly value = model<OptionItem['value']>();
  /** Whether the choice can be taken back. */
  readonly clear = input(false);

  protected readonly modals = inject(ModalController);
}
