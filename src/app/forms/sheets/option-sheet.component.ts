import { Component, input, model } from '@angular/core';
import { OptionItem } from '../../api/shared';
import { SheetComponent } from './sheet.component';
import { PickerColumnComponent } from './picker-column.component';

/** Sheet modal in which the user selects an option in a picker column. */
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
  /** Whether the user can clear the selection. */
  readonly clearable = input(false);
}
