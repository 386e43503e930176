/*
 * Shows one input per Quran size and reports each edit to its parent, without keeping any counts
 * itself. The parent passes in the rows and the total, receives the changed row through
 * copiesChange and passes back updated rows. Each edit produces new row objects, so the loop
 * tracks rows by index: the input element stays in place and keeps the focus while the user types.
 * An error appears only after the user has left the input, and leaving it twice merely adds the
 * same index again.
 */
import { Component, input, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { normalizeAmount } from '../../../common/input-normalization';
import { NormalizeInputDirective } from '../../../forms/fields/normalize-input.directive';
import { CopiesPerSize, hasValidCount } from './copies';

/**
 * Shared by all instances of the component and never reset, so that each table gets its own
 * number: the first uses the prefix copies-0-fault-, the next copies-1-fault-.
 */
let tableCount = 0;

/** Table where the user enters the number of Quran copies for each size. */
@Component({
  selector: 'app-copies',
  imports: [NormalizeInputDirective, FormsModule, IonIcon, TranslatePipe],
  template: `
    <table class="velmo-card">
      <thead>
        <tr>
          <th scope="col">{{ 'forms.labels.quranSize' | translate }}</th>
          <th scope="col">{{ 'forms.labels.numberOfQurans' | translate }}</th>
        </tr>
      </thead>
      <tbody>
        @for (row of rows(); track $index) {
          @let isInvalid = touchedRows().includes($index) && !hasValidCount(row);
          <tr [class.velmo-invalid]="isInvalid">
            <td>{{ row.size?.label }}</td>
            <td>
              <div class="velmo-box" [id]="getCopyCountCellId($index)">
                <input
                  #countInput
                  type="tel"
                  dir="ltr"
                  [attr.aria-label]="row.size?.label || ('forms.labels.numberOfQurans' | translate)"
                  [attr.aria-invalid]="isInvalid"
                  [attr.aria-describedby]="isInvalid ? idPrefix + $index : null"
                  [disabled]="disabled()"
                  appEntry
                  [normalize]="normalizeCount"
                  [ngModel]="row.numberOfCopies"
                  (ngModelChange)="copiesChange.emit({ size: row.size, numberOfCopies: $event })"
                  (focus)="countInput.select()"
                  (blur)="touchedRows.set([...touchedRows(), $index])"
                />
              </div>
              @if (isInvalid) {
                <div class="velmo-error" [id]="idPrefix + $index">
                  <ion-icon name="alert-circle" aria-hidden="true" />
                  {{ 'forms.validations.numberOnlyValidation' | translate }}
                </div>
              }
            </td>
          </tr>
        }
      </tbody>
      <tfoot>
        <tr>
          <th scope="row">{{ 'forms.labels.total' | translate }}</th>
          <td>
            <output>{{ total() }}</output>
          </td>
        </tr>
      </tfoot>
    </table>
  `,
  styles: `
    table {
      display: table;
      width: 100%;
      table-layout: fixed;
      margin-block-end: var(--velmo-space-5);
    }
    th,
    td {
      padding: var(--velmo-space-2) var(--velmo-space-4);
      text-align: match-parent;
    }
    tfoot {
      font-weight: var(--velmo-bold);
    }
  `,
})
export class CopiesTableComponent {
  readonly rows = input.required<CopiesPerSize[]>();
  /**
   * Calculated by the parent, which must update it together with the rows.
   */
  readonly total = input.required<number>();
  readonly disabled = input(false);
  /**
   * Emits a new object with the new count and the same size object as the edited row. The parent
   * uses that size to find the row.
   */
  readonly copiesChange = output<CopiesPerSize>();

  /** Prefix that makes the element IDs of this table unique on the page. */
  protected readonly idPrefix = `copies-${tableCount++}-fault-`;
  /** Indexes of the table rows whose input has lost the focus. Only these rows show validation errors. */
  protected readonly touchedRows = signal<number[]>([]);
  /**
   * Templates can reach only members of the class, so the imported function is exposed here.
   */
  protected readonly hasValidCount = hasValidCount;
  /**
   * Falls back to '0' only if normalizeAmount returns null or undefined. Other results pass
   * through unchanged, and hasValidCount still checks them.
   */
  protected readonly normalizeCount = (text: string) => normalizeAmount(text) ?? '0';

  /** Returns the ID of the HTML element that contains the input for the number of copies. */
  getCopyCountCellId(rowIndex: number) {
    // The part "cell-" keeps this ID apart from that of the error message: row 2 of the first
    // table has copies-0-fault-cell-2 and copies-0-fault-2.
    return `${this.idPrefix}cell-${rowIndex}`;
  }
}
