import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { OptionItem } from '../../api/shared';
import { PlainTextDirective } from '../../common/page/plain-text.directive';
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
  imports: [FieldButtonDirective, FieldInputDirective, IonIcon, PlainTextDirective],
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
          <option [selected]="!formattedValue" [hidden]="!isOptional">{{ props.placeholder }}</option>
          @for (option of visibleOptions; track option.value) {
            <option [selected]="isSelected(option)">{{ option.label }}</option>
          }
        </select>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </div>
    } @else {
      <button [appFieldButton]="field" [valueText]="formattedValue" (click)="openOptions()">
        <span translate="no" [class.velmo-placeholder]="!formattedValue">
          <bdi [appPlainText]="formattedValue || props.placeholder"></bdi>
        </span>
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

  /**
   * Sets the field value after a change of the native select. The placeholder has the index -1 and clears the value.
   */
  protected selectOptionAtIndex(index: number) {
    const option = this.visibleOptions[index];
    this.setFieldValue(this.toFieldValue(option ? [option] : []));
  }

  /** Opens the list of options and stores the selection of the user. */
  protected async openOptions() {
    const selectedOptions = this.isPicker ? await this.openOptionSheet() : await this.openSelectModal();
    const hasNoNewSelection = selectedOptions === undefined;
    if (hasNoNewSelection) return;
    const newValue = this.toFieldValue(selectedOptions);
    // Setting the same options again would clear the fields that depend on this one.
    if (!hasSameOptions(newValue, this.formControl.value)) this.setFieldValue(newValue);
  }

  /**
   * Returns a list with the option that the user selects. Returns an empty list after "Clear", and undefined if they cancel.
   */
  private async openOptionSheet(): Promise<OptionItem[] | undefined> {
    const options = this.visibleOptions;
    const selected = options.find((option) => this.isSelected(option));
    const option = await this.openSheet<OptionItem>(OptionSheetComponent, { options, selected });
    // The sheet returns null after "Clear", and undefined if the user cancels.
    if (option === undefined) return undefined;
    return option === null ? [] : [option];
  }

  /** Returns the selected options, or undefined if the user cancels or changes nothing. */
  private openSelectModal(): Promise<OptionItem[] | undefined> {
    const { multiple, search, triggerDailyEvent: hasOptionEveryDay } = this.props;
    // The field value is one option, a list of options, or empty.
    const selected = [this.formControl.value].flat().filter(hasValue);
    return this.openModal<OptionItem[]>(SelectModalComponent, {
      options: this.visibleOptions,
      selected,
      clearable: this.isOptional,
      multiple: !!multiple,
      search: !!search,
      // The option "Every day" excludes all single days.
      hasExclusiveOption: !!hasOptionEveryDay,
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

/** Whether the same options are selected in two field values. Stored values can be texts, such as "2" instead of 2. */
const hasSameOptions = (value: unknown, otherValue: unknown) =>
  String(getOptionValue(value)) === String(getOptionValue(otherValue));
