/*
 * Renders a list of records as cards, with a label and a value for each column that has text, and
 * reports clicks on the edit and delete buttons to the parent. It changes no row itself: the row
 * object goes out through an output, and the cards follow the list that the parent passes in. The
 * columns decide which facts are visible and also go into the name of a row, which labels its
 * buttons and its projected content for screen readers. Imported helpers are repeated as fields,
 * because a template cannot reach the imports of its module.
 */
import { KeyValuePipe, NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, output, TemplateRef } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { PlainTextDirective } from '../../common/page/plain-text.directive';
import { Model } from '../../forms/form-definition';
import { withoutBrackets } from '../../forms/fields/heading-field.component';
import { getDisplayText, getRowId, getRowName } from './row-list';

/**
 * The `keyvalue` pipe sorts by key unless it gets a comparator. Returning 0 for every pair leaves
 * the columns in the order in which the parent wrote them; `{ name, age }` would otherwise show
 * `age` first.
 */
const keepOrder = () => 0;

/** Shows each row of a list as a card with labels and values. A projected template adds content to every card. */
@Component({
  selector: 'app-rows',
  imports: [IonButton, IonIcon, KeyValuePipe, NgTemplateOutlet, PlainTextDirective, TranslatePipe],
  template: `
    @if (!removable() && rows()?.length && titleKey(); as title) {
      <h2 class="section-title">{{ withoutBrackets(title | translate) }}</h2>
    }
    @for (row of rows(); track row) {
      @let name = getRowName(row, columns());
      <div class="velmo-card velmo-card-row">
        <dl class="velmo-grow" tabindex="-1" [id]="getRowId(row)">
          @for (cell of columns() | keyvalue: keepOrder; track cell.key) {
            @let text = getDisplayText(row[cell.key]);
            @if (text || hasSingleColumn()) {
              <div class="velmo-fact">
                <dt>{{ cell.value | translate }}</dt>
                <dd>
                  <bdi [appPlainText]="text"></bdi>
                </dd>
              </div>
            }
          }
        </dl>
        <div class="actions">
          @if (editable()) {
            <ion-button
              fill="clear"
              [attr.aria-label]="('forms.buttons.edit.label' | translate) + ': ' + name"
              (click)="edited.emit(row)"
            >
              <ion-icon slot="icon-only" name="create-outline" aria-hidden="true" />
            </ion-button>
          }
          @if (removable()) {
            <ion-button
              fill="clear"
              [attr.aria-label]="('forms.buttons.delete.title' | translate) + ': ' + name"
              (click)="removed.emit(row)"
            >
              <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
            </ion-button>
          }
        </div>
        @if (rowTemplate(); as template) {
          <div class="more" role="group" [attr.aria-label]="name">
            <ng-container *ngTemplateOutlet="template; context: { $implicit: row }" />
          </div>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: var(--velmo-space-5);
    }
    .velmo-card-row {
      flex-wrap: wrap;
      row-gap: 0;
    }
    .actions {
      display: flex;
      flex-direction: column;
      margin-inline-end: calc(-1 * var(--velmo-space-2));
    }
    .actions:empty {
      display: none;
    }
    .more {
      flex-basis: 100%;
    }
  `,
})
export class RowsComponent {
  /**
   * Cards are tracked by object identity: a row that the parent replaces with a copy gets a new
   * card, and a row that stays the same object keeps its card. Without a list, neither title nor
   * cards appear.
   */
  readonly rows = input<Model[]>();
  /** Translation key of the title, which is only visible if the user cannot edit the rows. */
  readonly titleKey = input<string>();
  /** Properties to show of each row, with the translation keys of their labels. */
  readonly columns = input.required<Record<string, string>>();
  readonly editable = input(false);
  /**
   * Besides adding the delete button to each card, this hides the title above the list.
   */
  readonly removable = input(false);
  /**
   * Emits the same object that is in `rows`, not a copy, so the parent can find it by identity.
   */
  readonly edited = output<Model>();
  readonly removed = output<Model>();
  /**
   * The `ng-template` that the parent puts between the tags, or undefined if there is none; the
   * cards then have no extra area. It receives the row as its implicit context, so `let-item` is
   * enough to read it.
   */
  protected readonly rowTemplate = contentChild(TemplateRef);
  /** Whether the rows have only one column. Its label is then visible even if the value is empty. */
  protected readonly hasSingleColumn = computed(() => Object.keys(this.columns()).length === 1);
  protected readonly getRowId = getRowId;
  protected readonly keepOrder = keepOrder;
  protected readonly getRowName = getRowName;
  protected readonly getDisplayText = getDisplayText;
  protected readonly withoutBrackets = withoutBrackets;
}
