import { Component, inject, input, model } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { OptionItem } from '../../api/shared';
import { SheetComponent } from './sheet.component';
import { WheelComponent } from './wheel.component';

/** A wheel of choices. */
@Component({
  selector: 'app-choice-sheet',
  imports: [SheetComponent, WheelComponent],
  template: `
    <app-sheet [title]="title()" (choose)="modals.dismiss(value())">
      <app-wheel [label]="title()" [options]="options()" [value]="value()" (turned)="value.set($event)" />
    </app-sheet>
  `,
})
export class ChoiceSheetComponent {
  readonly title = input('');
  readonly options = input<OptionItem[]>([]);
  readonly value = model<OptionItem['value']>();

  protected readonly modals = inject(ModalController);
}
