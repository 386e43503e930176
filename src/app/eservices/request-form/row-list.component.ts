import { Component, input } from '@angular/core';
import { RowList } from './row-list';
import { RowsComponent } from './rows.component';

/** The rows that a page edits. */
@Component({
  selector: 'app-row-list',
  imports: [RowsComponent],
  template: `
    @let one = list();
    <app-rows
      [rows]="one.rows"
      [titleKey]="one.config.titleKey"
      [columns]="one.config.columns"
      [removable]="one.isEditable"
      (removed)="one.removeRow($event)"
    />
  `,
})
export class RowListComponent {
  readonly list = input.required<RowList>();
}
