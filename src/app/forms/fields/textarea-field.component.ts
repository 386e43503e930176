import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { cleanText, toSingleLine } from '../../common/input-normalization';
import { hasOnScreenKeyboard } from '../../device/keyboard.service';
import { NormalizeInputDirective } from './normalize-input.directive';
import { FieldInputDirective } from './field-control.directives';
import { InputContainerComponent } from './input-container.component';

/** Form field for long text, which grows with its content. With `rows: 1`, the field removes line breaks on blur. */
@Component({
  selector: 'app-textarea-field',
  imports: [ReactiveFormsModule, NormalizeInputDirective, FieldInputDirective, InputContainerComponent],
  template: `
    <app-text-box>
      <textarea
        [rows]="props.rows ?? 4"
        [attr.enterkeyhint]="isSingleLine ? 'done' : null"
        appEntry
        [normalize]="isSingleLine ? toSingleLine : cleanText"
        [formControl]="formControl"
        [appFieldInput]="field"
        (keydown.enter)="closeKeyboardOnEnter($event)"
      ></textarea>
    </app-text-box>
  `,
})
export class TextareaFieldComponent extends FieldType<FieldTypeConfig> {
  protected readonly cleanText = cleanText;
  protected readonly toSingleLine = toSingleLine;

  protected get isSingleLine() {
    return this.props.rows === 1;
  }

  /** Closes the on-screen keyboard on Enter if the field accepts only a single line. */
  protected closeKeyboardOnEnter(event: Event) {
    if (!this.isSingleLine || !hasOnScreenKeyboard()) return;
    event.preventDefault();
    (event.target as HTMLElement).blur();
  }
}
