import { Component, input, model } from '@angular/core';
import { OptionItem } from '../../api/shared';
import { SheetComponent } from './sheet.component';
import { WheelComponent } from './wheel.component';

/** A wheel of choices. */
@Component({
  selector: 'app-choice-sheet',
  imports: [SheetComponent, WheelComponent],
  template: `
    <app-sheet [title]="title()" [value]="value" [clear]="clear()">
      <app-wheel [label]="title()" [options]="options()" [value]="value()" (turned)="value.set($event)" />
    </app-sheet>
  `,
})
export class ChoiceSheetComponent {
  readonly title = input('');
  readonly options = input<OptionItem[]>([]);
  readonly value = model<OptionItem['value']>();
  /** Whether the choice can be taken back. */
  readonly clear = input(false);
}
