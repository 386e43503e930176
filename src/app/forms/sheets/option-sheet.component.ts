import { Component, input, model } from '@angular/core';
import { OptionItem } from '../../api/shared';
import { SheetComponent } from './sheet.component';
import { PickerColumnComponent } from './picker-column.component';

/** A wheel of choices. */
@Component({
  selector: 'app-choice-sheet',
  imports: [SheetComponent, PickerColumnComponent],
  template: `
    <app-sheet [title]="title()" [value]="value" [clearable]="clearable()">
      <app-wheel [label]="title()" [options]="options()" [value]="value()" (selected)="value.set($event)" />
    </app-sheet>
  `,
})
export class OptionSheetComponent {
  readonly title = input('');
  readonly options = input<OptionItem[]>([]);
  readonly value = model<OptionItem['value']>();
  /** Whether the choice can be taken back. */
  readonly clearable = input(false);
}
