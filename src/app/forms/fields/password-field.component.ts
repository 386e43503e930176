import { Component, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { getValidatorNames, passwordRules } from '../validators';
import { FieldInputDirective } from './field-control.directives';

@Component({
  selector: 'app-password-field',
  imports: [IonIcon, ReactiveFormsModule, TranslatePipe, FieldInputDirective],
  template: `
    <div class="velmo-box">
      <input
        [type]="isVisible() ? 'text' : 'password'"
        autocapitalize="off"
        autocorrect="off"
        dir="ltr"
        description="forms.labels.passwordInput"
        [describedBy]="isNewPassword ? id + '-rules' : ''"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
      <button
        type="button"
        [attr.aria-label]="
          ((isVisible() ? 'forms.labels.hidePassword' : 'forms.labels.showPassword') | translate) + ': ' + props.label
        "
        (click)="showPassword()"
      >
        @if (isVisible()) {
          <ion-icon name="eye-off-outline" aria-hidden="true" />
        } @else {
          <ion-icon name="eye-outline" aria-hidden="true" />
        }
      </button>
    </div>
    @if (isNewPassword) {
      <ul [id]="id + '-rules'">
        @for (rule of rules; track rule[0]) {
          @let isMet = rule[1].test(formControl.value ?? '');
          <!-- The validation error below already shows this rule. -->
          @if (!(showError && formControl.hasError(rule[0]))) {
            <li [attr.aria-hidden]="isMet || null">{{ 'forms.validations.' + rule[0] | translate }}</li>
          }
        }
      </ul>
    }
  `,
  styles: `
    ul {
      margin-block-start: 6px;
      padding-inline-start: 24px;
      color: var(--velmo-muted);
      font-size: var(--velmo-text-sm);
    }
    li[aria-hidden] {
      list-style-type: '✓  ';
    }
    li[aria-hidden]::marker {
      color: var(--velmo-success);
    }
  `,
})
export class PasswordFieldComponent extends FieldType<FieldTypeConfig> {
  protected readonly isVisible = signal(false);
  protected readonly rules = Object.entries(passwordRules);

  /** Whether the user enters a new password. Only then the field shows the password rules. */
  protected get isNewPassword() {
    return getValidatorNames(this.field).some((name) => name in passwordRules);
  }

  showPassword() {
    this.isVisible.update((isVisible) => !isVisible);
  }
}
