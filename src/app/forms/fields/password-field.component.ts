import { Component, signal } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { eyeOffOutline, eyeOutline } from 'ionicons/icons';
import { FieldInputDirective } from './field-control.directives';

@Component({
  selector: 'app-password-field',
  imports: [IonIcon, ReactiveFormsModule, TranslatePipe, FieldInputDirective],
  template: `
    <div class="velmo-box">
      <input
        [type]="shown() ? 'text' : 'password'"
        autocapitalize="off"
        autocorrect="off"
        dir="ltr"
        description="forms.labels.passwordInput"
        [formControl]="formControl"
        [appFieldInput]="field"
      />
      <button
        type="button"
        [attr.aria-label]="
          ((shown() ? 'forms.labels.hidePassword' : 'forms.labels.showPassword') | translate) + ': ' + props.label
        "
        (click)="showPassword()"
      >
        <ion-icon [name]="shown() ? 'eye-off-outline' : 'eye-outline'" aria-hidden="true" />
      </button>
    </div>
  `,
})
export class PasswordFieldComponent extends FieldType<FieldTypeConfig> {
  protected readonly shown = signal(false);

  constructor() {
    super();
    addIcons({ eyeOutline, eyeOffOutline });
  }

  showPassword() {
    this.shown.update((shown) => !shown);
  }
}
