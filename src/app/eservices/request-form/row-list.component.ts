import { Component, input } from '@angular/core';
import { KeyValuePipe } from '@angular/common';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { RowList } from './row-list';

const inOrder = () => 0;

/** The rows of a request, each with its captions. */
@Component({
  selector: 'app-row-list',
  imports: [IonButton, IonIcon, KeyValuePipe, TranslatePipe],
  template: `
    @for (row of list().rows; track row) {
      <div class="velmo-card velmo-card-row">
        <dl class="velmo-grow">
          @for (cell of list().declaration.cells | keyvalue: inOrder; track cell.key) {
            @if (row[cell.key]; as value) {
              <dt class="velmo-muted">{{ cell.value | translate }}</dt>
              <dd>
                <bdi>{{ value.label ?? value }}</bdi>
              </dd>
            }
          }
        </dl>
        @if (list().editable) {
          <ion-button
            fill="clear"
            [attr.aria-label]="'forms.buttons.delete.title' | translate"
            (click)="list().remove(row)"
          >
            <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
          </ion-button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: var(--velmo-space-5);
    }
    dl {
      display: grid;
      grid-template-columns: auto 1fr;
      gap: var(--velmo-space-1) var(--velmo-space-3);
      margin: 0;
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class RowListComponent {
  readonly list = input.required<RowList>();
  protected readonly inOrder = inOrder;

  constructor() {
    addIcons({ trashOutline });
  }
}
