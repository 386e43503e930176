import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { OptionItem } from '../../api/shared';
import { hasOnScreenKeyboard } from '../../device/keyboard.service';
import { getOptionValue, hasValue } from '../option-lists.service';
import { OptionSheetComponent } from '../sheets/option-sheet.component';
import { SelectModalComponent } from '../sheets/select-modal.component';
import { FieldButtonDirective, FieldInputDirective } from './field-control.directives';
import { SheetField } from './sheet-field';

/**
 * Form field in which the user selects one option or several. With mouse and keyboard, one option is selected in a
 * native select. Otherwise, a button opens a sheet (field type `picker`) or a modal (`dropdown`).
 */
@Component({
  selector: 'app-choice-field',
  imports: [FieldButtonDirective, FieldInputDirective, IonIcon],
  template: `
    @if (hasNativeSelect) {
      <div class="velmo-box">
        <select
          #select
          description=""
          [appFieldInput]="field"
          (change)="selectOptionAtIndex(select.selectedIndex - 1)"
          (blur)="formControl.markAsTouched()"
        >
          <option [selected]="!formattedValue" [hidden]="props.required">{{ props.placeholder }}</option>
          @for (option of visibleOptions; track option.value) {
            <option [selected]="isSelected(option)">{{ option.label }}</option>
          }
        </select>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </div>
    } @else {
      <button [appFieldButton]="field" [valueText]="formattedValue" (click)="openOptions()">
        <span translate="no" [class.velmo-placeholder]="!formattedValue">{{
          formattedValue || props.placeholder
        }}</span>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </button>
    }
  `,
})
export class SelectFieldComponent extends SheetField {
  protected get hasNativeSelect() {
    return !hasOnScreenKeyboard() && !this.props['multiple'] && !this.props.disabled;
  }

  protected get visibleOptions() {
    return ((this.props.options ?? []) as OptionItem[]).filter(({ label }) => label);
  }

  private get isPicker() {
    return this.field.type === 'picker';
  }

  protected isSelected({ value }: OptionItem) {
    return String(value) === String(getOptionValue(this.formControl.value));
  }

  /** Sets the field value after a change of the native select. The placeholder has the index -1 and clears the value. */
  protected selectOptionAtIndex(index: number) {
    const option = this.visibleOptions[index];
    this.setFieldValue(this.toFieldValue(option ? [option] : []));
  }

  protected async openOptions() {
    const selection = this.isPicker ? await this.openOptionSheet() : await this.openSelectModal();
    const isCancelled = selection === undefined;
    if (isCancelled) return;
    const value = this.toFieldValue([selection ?? []].flat());
    // Other fields can depend on this one, and would lose their values.
    const isUnchanged = String(getOptionValue(value)) === String(getOptionValue(this.formControl.value));
    if (!isUnchanged) this.setFieldValue(value);
  }

  private openOptionSheet() {
    const options = this.visibleOptions;
    const selected = options.find((option) => this.isSelected(option));
    return this.openSheet<OptionItem>(OptionSheetComponent, { options, selected });
  }

  private openSelectModal() {
    const { required, multiple, search, triggerDailyEvent } = this.props;
    return this.openModal<OptionItem[]>(SelectModalComponent, {
      options: this.visibleOptions,
      selected: [this.formControl.value].flat().filter(hasValue),
      clearable: !required,
      multiple: !!multiple,
      search: !!search,
      hasExclusiveOption: !!triggerDailyEvent,
    });
  }

  /**
   * Converts the selected options to the value that this type of field needs: a list, one option, or the plain value of
   * an option.
   */
  private toFieldValue(selectedOptions: OptionItem[]) {
    if (this.props['multiple']) return selectedOptions;
    const [option = null] = selectedOptions;
    return this.isPicker ? (option?.value ?? null) : option;
  }
}
