/*
 * Renders one group of fields for each row of a Formly field array, under a shared caption. The
 * first row carries the add button, which disappears once the number of rows reaches `limit`: with
 * a limit of 3, it shows for one or two rows. Later rows carry a delete button instead, so the
 * user cannot remove the first one. A disabled section has no buttons, and is left out entirely if
 * no row has a value.
 */
import { Component, ElementRef, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldArrayType, FormlyField, FormlyFieldConfig } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { getRequiredMarker, isEmpty } from './field-control.directives';

/** Form field for a list of rows with the same fields. The user can add rows and delete all rows except the first. */
@Component({
  selector: 'app-repeat-section',
  imports: [FormlyField, IonButton, IonIcon, TranslatePipe],
  template: `
    @if (!props.disabled || field.fieldGroup?.some(hasValues)) {
      <div [class.velmo-fact]="props.disabled">
        @if (field.fieldGroup?.[0]; as row) {
          <h3 class="velmo-caption">
            {{ props.label }}<span class="velmo-star" aria-hidden="true">{{ getRequiredMarkerOfRow(row) }}</span>
          </h3>
        }
        <div>
          @for (row of field.fieldGroup; track row; let first = $first, index = $index) {
            @let name = props.label + ' ' + (index + 1);
            <formly-field role="group" [attr.aria-label]="name" [field]="row" />
            @if (!props.disabled) {
              @if (!first) {
                <ion-button
                  class="velmo-field"
                  fill="outline"
                  [attr.aria-label]="('forms.buttons.delete.title' | translate) + ' ' + name"
                  (click)="remove(index)"
                >
                  <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
                </ion-button>
              } @else if (field.fieldGroup!.length < +props['limit']) {
                <ion-button class="velmo-field" fill="outline" [attr.aria-label]="'+ ' + props.label" (click)="add()">
                  <ion-icon slot="icon-only" name="add-outline" aria-hidden="true" />
                </ion-button>
              }
            }
          }
        </div>
      </div>
    }
  `,
})
export class RepeatSectionComponent extends FieldArrayType {
  private readonly element: Element = inject(ElementRef).nativeElement;
  /**
   * A row counts as filled as soon as one of its fields is not empty. A row without a `fieldGroup`
   * counts as filled, too, because the optional call then returns undefined.
   */
  protected readonly hasValues = ({ fieldGroup }: FormlyFieldConfig) => !fieldGroup?.every(isEmpty);

  override remove(rowIndex: number) {
    super.remove(rowIndex);
    // Must follow the removal, so that a listener that reads the form finds the row already gone.
    dispatchInputEvent(this.element);
  }

  /** Returns the required marker of a field without a visible label. The label of the row shows the marker instead. */
  protected getRequiredMarkerOfRow(row: FormlyFieldConfig): string {
    // Takes the first field with `hideLabel`, even if the row has several.
    const unlabelledField = row.fieldGroup?.find(({ props }) => props?.['hideLabel']);
    return unlabelledField ? getRequiredMarker(unlabelledField) : '';
  }
}
