import { Component, inject, input, output, signal } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { plainAmount } from '../../../common/entries';
import { EntryDirective } from '../../../forms/fields/entry.directive';
import { GuideService } from '../../../forms/guide.service';
import { Copies, isCount } from './copies';

let tables = 0;

/** How many copies of each size are wanted. */
@Component({
  selector: 'app-copies',
  imports: [EntryDirective, FormsModule, IonIcon, TranslatePipe],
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
          @let fault = left().includes($index) && !isCount(row);
          <tr [class.velmo-invalid]="fault">
            <td>{{ row.size?.label }}</td>
            <td>
              <div class="velmo-box" [id]="cell($index)">
                <input
                  #copies
                  type="tel"
                  dir="ltr"
                  [attr.aria-label]="row.size?.label || ('forms.labels.numberOfQurans' | translate)"
                  [attr.aria-invalid]="fault"
                  [attr.aria-describedby]="fault ? id + $index : null"
                  [disabled]="locked()"
                  appEntry
                  [meaning]="countOf"
                  [ngModel]="row.numberOfCopies"
                  (ngModelChange)="typed.emit({ size: row.size, numberOfCopies: $event })"
                  (focus)="copies.select()"
                  (blur)="left.set([...left(), $index])"
                />
              </div>
              @if (fault) {
                <div class="velmo-error" [id]="id + $index">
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
      text-align: start;
    }
    tfoot {
      font-weight: var(--velmo-bold);
    }
  `,
})
export class CopiesComponent {
  readonly rows = input.required<Copies[]>();
  readonly total = input.required<number>();
  readonly locked = input(false);
  readonly typed = output<Copies>();

  private readonly guide = inject(GuideService);
  /** Begins the names of the faults. */
  protected readonly id = `copies-${tables++}-fault-`;
  /** The cells that have been left, which may say now what is wrong with them. */
  protected readonly left = signal<number[]>([]);
  protected readonly isCount = isCount;
  protected readonly countOf = (text: string) => plainAmount(text) ?? '0';

  protected cell(index: number) {
    return `${this.id}cell-${index}`;
  }

  /** Leads to a number that is still to be typed, or typed anew. */
  leadTo(index: number) {
    this.guide.to(() => ({ id: this.cell(index) }));
  }
}
