import { Component } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { clean, inOneLine } from '../../common/entries';
import { isOnScreen } from '../../device/keyboard.service';
import { EntryDirective } from './entry.directive';
import { FieldInputDirective } from './field-control.directives';
import { TextBoxComponent } from './text-box.component';

/** A box that grows with its text. One that begins with a single row ends as a single line, however many were typed. */
@Component({
  selector: 'app-textarea-field',
  imports: [ReactiveFormsModule, EntryDirective, FieldInputDirective, TextBoxComponent],
  template: `
    <app-text-box>
      <textarea
        [rows]="props.rows ?? 4"
        [attr.enterkeyhint]="isLine ? 'done' : null"
        appEntry
        [meaning]="isLine ? inOneLine : clean"
        [formControl]="formControl"
        [appFieldInput]="field"
        (keydown.enter)="end($event)"
      ></textarea>
    </app-text-box>
  `,
})
export class TextareaFieldComponent extends FieldType<FieldTypeConfig> {
  protected readonly clean = clean;
  protected readonly inOneLine = inOneLine;

  protected get isLine() {
    return this.props.rows === 1;
  }

  /** The phone's keyboard closes over a single line; at a desk somebody goes on in the next one. */
  protected end(event: Event) {
    if (!this.isLine || !isOnScreen()) return;
    event.preventDefault();
    (event.target as HTMLElement).blur();
  }
}
