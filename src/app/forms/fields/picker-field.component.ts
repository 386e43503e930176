/*
 * Lets the user pick one option through a choice box or a sheet, and passes both results to
 * `choose`, which tells a cancelled, a repeated and a new choice apart.
 */
import { Component } from '@angular/core';
import { OptionItem } from '../../api/shared';
import { hasChoices } from '../choice-lists.service';
import { ChoiceBoxComponent } from './choice-box.component';
import { SheetField } from './sheet-field';

/** One choice, on a wheel or in a list; the model holds its value. */
@Component({
  selector: 'app-picker-field',
  imports: [ChoiceBoxComponent],
  template: `
    <app-choice-box
      [field]="field"
      [text]="text"
      [clear]="clear"
      (opened)="openPicker()"
      (chose)="choose($event?.value ?? null)"
    />
  `,
})
export class PickerFieldComponent extends SheetField {
  async openPicker() {
    if (!(await this.sheets.whileHere(hasChoices(this.props)))) return;
    const { label, options } = this.props;
    this.choose(await this.sheets.chooseOption(label!, options as OptionItem[], this.formControl.value, this.clear));
    this.formControl.markAsTouched();
  }

  protected choose(value?: OptionItem['value'] | null) {
    if (value === undefined) return;
    // Compares as text, so a stored "2" equals the option value 2 and counts as a repeat. A
    // missing value is compared as null, so clearing an empty field is a repeat, too.
    if (String(value) === String(this.formControl.value ?? null)) this.props.repeat?.();
    else this.take(value);
  }
}
