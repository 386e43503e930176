import { Component, input } from '@angular/core';
import { RowList } from './row-list';
import { RowsComponent } from './rows.component';

/** Shows the rows that the user has added to a `RowList`, with buttons to remove them. */
@Component({
  selector: 'app-row-list',
  imports: [RowsComponent],
  template: `
    @let rowList = list();
    <app-rows
      [rows]="rowList.rows"
      [titleKey]="rowList.config.titleKey"
      [columns]="rowList.config.columns"
      [removable]="rowList.isEditable"
      (removed)="rowList.removeRowAfterConfirmation($event)"
    />
  `,
})
export class RowListComponent {
  readonly list = input.required<RowList>();
}
