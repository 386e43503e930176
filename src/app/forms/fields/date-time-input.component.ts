import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { hasOnScreenKeyboard } from '../../device/keyboard.service';
import { FormField } from '../form-definition';
import { FieldButtonDirective, FieldInputDirective } from './field-control.directives';
import { CommitOnBlurDirective } from './commit-on-blur.directive';

/**
 * Input of the date and time fields. On touch devices it is a button that opens a sheet. Otherwise it is a text input
 * with a button for the sheet.
 */
@Component({
  selector: 'app-moment-box',
  imports: [FieldButtonDirective, FieldInputDirective, CommitOnBlurDirective, IonIcon, TranslatePipe],
  // eslint-disable-next-line @angular-eslint/prefer-on-push-component-change-detection -- Formly only marks the field component for check
  changeDetection: ChangeDetectionStrategy.Eager,
  template: `
    @let props = field().props!;
    @let icon = format() === 'time' ? 'time-outline' : 'calendar-outline';
    @if (shouldOpenModal() || props.disabled) {
      <button [appFieldButton]="field()" [valueText]="text()" (click)="pickerOpened.emit()">
        <span>
          <bdi>{{ text() }}</bdi>
        </span>
        <ion-icon [name]="icon" aria-hidden="true" />
      </button>
    } @else {
      <div class="velmo-box">
        <input
          type="text"
          [appFieldInput]="field()"
          [placeholder]="'forms.placeholders.' + format() | translate"
          [appHeld]="text()"
          (committed)="committed.emit($event)"
          (blur)="field().formControl!.markAsTouched()"
        />
        <!-- Tab skips this button, because keyboard users type the value. -->
        <button
          type="button"
          tabindex="-1"
          [attr.aria-label]="props.label + ' ' + ('identity.Calendar.title' | translate)"
          (click)="pickerOpened.emit()"
        >
          <ion-icon [name]="icon" aria-hidden="true" />
        </button>
      </div>
    }
  `,
})
export class DateTimeInputComponent {
  readonly field = input.required<FormField>();
  readonly text = input.required<string>();
  /** The type of the value, such as "date" or "time". Determines the placeholder and the icon. */
  readonly format = input.required<string>();
  readonly pickerOpened = output();
  readonly committed = output<string>();

  protected readonly shouldOpenModal = hasOnScreenKeyboard;
}
