import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldWrapper, FormlyValidationMessage } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getRequiredMarker, isEmpty, isReadonly } from './field-control.directives';

@Component({
  selector: 'app-form-field',
  imports: [IonIcon, FormlyValidationMessage, TranslatePipe],
  template: `
    <div
      class="velmo-field"
      [class.velmo-fact]="isReadonly(field)"
      [class.velmo-invalid]="showError"
      [class.is-question]="(props.label?.length ?? 0) > 60"
      [inert]="isReadonly(field) && isEmpty(field) && !showError"
    >
      @if (props.label && !props['hideLabel']) {
        <label class="velmo-caption" [for]="id" [id]="id + '-caption'">
          {{ props.label.trim() }}<span class="velmo-star" aria-hidden="true">{{ getRequiredMarker(field) }}</span>
        </label>
      }
      <span hidden [id]="id + '-needed'">{{ 'forms.validations.required' | translate }}</span>
      <ng-container #fieldComponent />
      @if (showError) {
        <div class="velmo-error" [id]="id + '-error'">
          <ion-icon name="alert-circle" aria-hidden="true" />
          <formly-validation-message translate="no" [field]="field" />
        </div>
      }
    </div>
  `,
})
export class FormFieldWrapper extends FieldWrapper {
  protected readonly isEmpty = isEmpty;
  protected readonly isReadonly = isReadonly;
  protected readonly getRequiredMarker = getRequiredMarker;
}
