import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldArrayType, FormlyField, FormlyFieldConfig } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { addOutline, trashOutline } from 'ionicons/icons';

/** A row of fields that the user repeats. The first row stays; it offers the next one. */
@Component({
  selector: 'app-repeat-section',
  imports: [FormlyField, IonButton, IonIcon, TranslatePipe],
  template: `
    @for (row of field.fieldGroup; track row; let first = $first, index = $index) {
      @if (first) {
        <h3 class="velmo-caption">
          {{ props.label }}
          @if (needsUnnamed(row)) {
            <span class="velmo-star" aria-hidden="true">*</span>
          }
        </h3>
      }
      <formly-field [field]="row" />
      @if (!first) {
        <ion-button
          class="velmo-field"
          fill="outline"
          [disabled]="props.disabled"
          [attr.aria-label]="('forms.buttons.delete.title' | translate) + ' ' + props.label"
          (click)="remove(index)"
        >
          <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
        </ion-button>
      } @else if (field.fieldGroup!.length < +props['limit']) {
        <ion-button
          class="velmo-field"
          fill="outline"
          [disabled]="props.disabled"
          [attr.aria-label]="'+ ' + props.label"
          (click)="add()"
        >
          <ion-icon slot="icon-only" name="add-outline" aria-hidden="true" />
        </ion-button>
      }
    }
  `,
})
export class RepeatSectionComponent extends FieldArrayType {
  constructor() {
    super();
    addIcons({ addOutline, trashOutline });
  }

  /** Whether the row needs a field whose caption, and star, cannot be seen. */
  protected needsUnnamed({ fieldGroup = [] }: FormlyFieldConfig): boolean {
    return fieldGroup.some(({ props }) => props?.required && props['hideLabel']);
  }
}
