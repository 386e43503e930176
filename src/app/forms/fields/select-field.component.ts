import { AfterViewChecked, ApplicationRef, Component, ElementRef, inject, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { OptionItem } from '../../api/shared';
import { cleanText } from '../../common/input-normalization';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { hasOnScreenKeyboard, typesCharacter } from '../../device/keyboard.service';
import { FieldProps } from '../form-definition';
import { getOptionValue, hasValue, loadMissingOptions } from '../option-lists.service';
import { findOption, findUniqueOption, TYPE_AHEAD_PAUSE } from '../sheets/type-ahead';
import { FieldButtonDirective, FieldInputDirective } from './field-control.directives';
import { CommitOnBlurDirective } from './commit-on-blur.directive';
import { SheetField } from './sheet-field';

/**
 * Matches a letter that the user types once or repeatedly, such as "jjj", to select the next option with this letter.
 * Arabic keyboards have one key for the two letters "لا".
 */
const REPEATED_KEY = /^(لا|\P{N}|\p{N}$)\1*$/u;

/** Value of the placeholder in the native select. The values of the options start with 1. */
const PLACEHOLDER_VALUE = '0';

/** Value of the option that deselects and disables all others, if the field sets `triggerDailyEvent`. */
const EXCLUSIVE_OPTION_VALUE = '8';

/** Number of options above which the list opens in a modal with a search. */
const LONG_LIST_LENGTH = 20;

/** Matches the keys that open the list of a native select. On macOS, the arrow keys open it, too. */
const OPENING_KEYS = /Macintosh/.test(navigator.userAgent) ? /^( |F4|Arrow(Up|Down))$/ : /^( |F4)$/;

/**
 * Form field in which the user selects one option or several. On touch devices it opens a sheet or a modal, otherwise
 * it is a native select.
 */
@Component({
  selector: 'app-choice-field',
  imports: [FieldButtonDirective, FieldInputDirective, CommitOnBlurDirective, IonIcon],
  template: `
    @if (shouldOpenModal() || props['multiple'] || props.disabled) {
      <button [appFieldButton]="field" [valueText]="formattedValue" (click)="openSheetOrModal()">
        <span [class.velmo-placeholder]="!formattedValue">{{ formattedValue || props.placeholder }}</span>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </button>
    } @else {
      <div class="velmo-box">
        <select
          #select
          description=""
          [appFieldInput]="field"
          [appHeld]="nativeSelectValue"
          (committed)="selectTypedOrVisibleOption($event)"
          (focus)="clearTypedTextOnFocus()"
          (keydown)="onKeydown($event)"
          (mousedown)="openOptionListOnClick($event)"
          (change)="selectClickedOption()"
          (blur)="formControl.markAsTouched()"
        >
          <option value="0" [hidden]="!canClearValue" [disabled]="!canClearValue">
            {{ (nativeSelectValue === '0' && formattedValue) || props.placeholder }}
          </option>
          @for (option of visibleOptions; track $index) {
            <option [value]="$index + 1">{{ option.label }}</option>
          }
        </select>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </div>
    }
  `,
})
export class SelectFieldComponent extends SheetField implements AfterViewChecked {
  private readonly app = inject(ApplicationRef);
  protected readonly shouldOpenModal = hasOnScreenKeyboard;
  private readonly select = viewChild<ElementRef<HTMLSelectElement>>('select');
  private readonly commitOnBlur = viewChild(CommitOnBlurDirective);
  /** Whether the last user input in the field came from the keyboard. */
  private isKeyboardInput = false;
  /** The text that the user types to find an option, and the event time of the last key. */
  private typeAhead = { text: '', lastKeyTime: 0 };
  /** Whether the user has typed the name of an option before the options were loaded. */
  private isWaitingForOptions = false;
  /**
   * The field value and the options at the time of the last validation error. If they have changed since, the error is
   * outdated.
   */
  private rejectedState?: string;

  protected get visibleOptions() {
    return ((this.props.options ?? []) as OptionItem[]).filter(({ label }) => label);
  }

  /** The value that the native select has when it shows the selected option, or the placeholder if there is none. */
  protected get nativeSelectValue() {
    const selectedValue = String(getOptionValue(this.formControl.value));
    return this.toNativeSelectValue(this.visibleOptions.find(({ value }) => String(value) === selectedValue));
  }

  /** Converts an option to its value in the native select: "1" for the first option, "0" for no option. */
  private toNativeSelectValue(option?: OptionItem): string {
    return option ? String(this.visibleOptions.indexOf(option) + 1) : PLACEHOLDER_VALUE;
  }

  /** Returns the option with this value in the native select, or undefined for the placeholder. */
  private findOptionBySelectValue(nativeSelectValue: string): OptionItem | undefined {
    return this.visibleOptions[Number(nativeSelectValue) - 1];
  }

  private get isPickerField() {
    return this.field.type === 'picker';
  }

  private get hasLongOptionList() {
    return this.visibleOptions.length > LONG_LIST_LENGTH;
  }

  private get hasMissingOptions() {
    return !!this.props.reloadOptions || !this.visibleOptions.length;
  }

  /** Returns the field value and all option values as one string, to detect whether any of them has changed. */
  private serializeFieldValueAndOptions(): string {
    const optionValues = ((this.props.options ?? []) as OptionItem[]).map(({ value }) => String(value));
    return String([getOptionValue(this.formControl.value), ...optionValues.sort()]);
  }

  ngAfterViewChecked() {
    this.clearOutdatedTypedTextError();
    this.showTypedOptionWhenOptionsAreLoaded();
  }

  /** Clears the validation error of a typed option name if the field value or the options have changed since then. */
  private clearOutdatedTypedTextError() {
    const isErrorOutdated = !!this.props.rejectedInput && this.rejectedState !== this.serializeFieldValueAndOptions();
    // Angular allows no changes while it checks the view, so the error is cleared in a microtask.
    if (isErrorOutdated) queueMicrotask(() => this.clearTypedTextError());
  }

  /** Shows the option that matches the typed name, if the user has typed it before the options were loaded. */
  private showTypedOptionWhenOptionsAreLoaded() {
    const canFindTypedOption = this.isWaitingForOptions && !this.hasMissingOptions && !!this.select();
    if (!canFindTypedOption) return;
    this.isWaitingForOptions = false;
    queueMicrotask(() => {
      this.showTypedOption();
      const hasFocus = this.select()?.nativeElement === document.activeElement;
      if (!hasFocus) this.commitOnBlur()?.emitChangedValue();
    });
  }

  /** Loads missing options, then lets the user select one in a sheet or modal. */
  protected async openSheetOrModal() {
    const hasOptions = await this.sheets.ignoreAfterNavigation(loadMissingOptions(this.props));
    if (!hasOptions) return;
    if (this.isPickerField && hasOnScreenKeyboard()) {
      const options = this.props.options as OptionItem[];
      const selectedValue = await this.openOptionSheet(options);
      const isCancelled = selectedValue === undefined;
      this.selectOptions(isCancelled ? undefined : options.filter(({ value }) => value === selectedValue));
    } else {
      this.selectOptions(await this.openSelectModal());
    }
    this.formControl.markAsTouched();
  }

  private openOptionSheet(options: OptionItem[]) {
    return this.sheets.openOptionSheet(this.props.label!, options, this.formControl.value, this.canClearValue);
  }

  private openSelectModal() {
    const { label, options, required, multiple, search, triggerDailyEvent } = this.props;
    const needsSearchByKeyboard = !hasOnScreenKeyboard() && this.hasLongOptionList;
    return this.sheets.openSelectModal({
      title: label!,
      options: options as OptionItem[],
      selected: this.getSelectedOptions(),
      clearable: !required,
      multiple: !!multiple,
      search: !!search || needsSearchByKeyboard,
      exclusive: triggerDailyEvent ? EXCLUSIVE_OPTION_VALUE : undefined,
    });
  }

  private getSelectedOptions(): OptionItem[] {
    if (!this.isPickerField) return [this.formControl.value].flat().filter(hasValue);
    const selectedOption = this.findOptionBySelectValue(this.nativeSelectValue);
    return selectedOption ? [selectedOption] : [];
  }

  /** Sets the field value to the selected options. An empty list clears it. `undefined` means that the user cancelled. */
  protected selectOptions(selectedOptions?: OptionItem[]) {
    if (!selectedOptions) {
      // An optional field is valid without a selection, so the error of a typed text disappears.
      if (!this.props.required) this.clearTypedTextError();
      return;
    }
    this.clearTypedTextError();
    if (this.isAlreadySelected(selectedOptions)) this.props.onReselect?.();
    else this.setFieldValue(this.toFieldValue(selectedOptions));
  }

  /** Whether the field value already consists of these options. */
  private isAlreadySelected(selectedOptions: OptionItem[]): boolean {
    const currentValues = [getOptionValue(this.formControl.value)].flat().join();
    const selectedValues = selectedOptions.map(({ value }) => value).join();
    return selectedOptions.length > 0 && selectedValues === currentValues;
  }

  /**
   * Converts the selected options to the value that this type of field needs: a list, one option, or the plain value of
   * an option.
   */
  private toFieldValue(selectedOptions: OptionItem[]) {
    if (this.props['multiple']) return selectedOptions;
    const [selectedOption = null] = selectedOptions;
    return this.isPickerField ? (selectedOption?.value ?? null) : selectedOption;
  }

  /** Sets the field value to the option whose name the user has typed, or to the visible option. */
  protected selectTypedOrVisibleOption(nativeSelectValue: string) {
    const typedName = this.getTypedOptionName();
    this.clearTypedText();
    if (typedName) this.selectOptionByName(typedName);
    else this.selectVisibleOption(nativeSelectValue);
  }

  /** Selects the option with the typed name. Shows a validation error if none or several options match. */
  private selectOptionByName(typedName: string) {
    const match = findUniqueOption(cleanText(typedName), this.visibleOptions);
    if (match) this.selectOptions([match]);
    else this.setTypedTextError({ text: typedName, errorKey: 'forms.validations.chooseFromList' });
  }

  /** Sets the field value to the option that the native select shows. The placeholder clears the field value. */
  private selectVisibleOption(nativeSelectValue: string) {
    const selectedOption = this.findOptionBySelectValue(nativeSelectValue);
    const isAlreadyEmpty = this.nativeSelectValue === PLACEHOLDER_VALUE;
    if (selectedOption) this.selectOptions([selectedOption]);
    else if (isAlreadyEmpty) this.clearTypedTextError();
    else this.selectOptions([]);
  }

  private clearTypedTextError() {
    if (this.props.rejectedInput) this.setTypedTextError(undefined);
  }

  private setTypedTextError(rejectedInput: FieldProps['rejectedInput']) {
    this.props.rejectedInput = rejectedInput;
    this.rejectedState = this.serializeFieldValueAndOptions();
    this.formControl.updateValueAndValidity();
  }

  private clearTypedText() {
    this.typeAhead = { text: '', lastKeyTime: 0 };
    this.isWaitingForOptions = false;
  }

  /** Returns the letter that the user presses repeatedly to move from option to option. Undefined if they type a name. */
  private getRepeatedlyTypedKey(): string | undefined {
    return REPEATED_KEY.exec(this.typeAhead.text)?.[1];
  }

  /** Returns the typed name of an option. Empty if the user has typed nothing or only repeated one key. */
  private getTypedOptionName(): string {
    return this.getRepeatedlyTypedKey() ? '' : this.typeAhead.text;
  }

  protected clearTypedTextOnFocus() {
    if (!this.isWaitingForOptions) this.clearTypedText();
  }

  protected openOptionListOnClick(event: MouseEvent) {
    const isMainButton = event.button === 0;
    if (isMainButton) this.openOptionList(event);
  }

  /**
   * Sets the field value at once after a click on an option. After an arrow key, the value is set on blur, because the
   * user may continue to another option.
   */
  protected selectClickedOption() {
    const commitOnBlur = this.commitOnBlur()!;
    if (!this.isKeyboardInput) commitOnBlur.emitChangedValue();
    else if (this.props.rejectedInput) commitOnBlur.hasUnsentChange = true;
  }

  /**
   * Opens the list of options after a click or key. Replaces the native list if options are missing or if a long list
   * needs a search.
   */
  private openOptionList(event: MouseEvent | KeyboardEvent) {
    const { props } = this;
    const shouldOpenList = this.shouldOpenOptionList(event);
    this.isKeyboardInput = event instanceof KeyboardEvent;
    // The list must open at the selected option, not at the option that matches the typed name.
    if (shouldOpenList && this.getTypedOptionName()) this.select()!.nativeElement.value = this.nativeSelectValue;
    this.clearTypedText();

    const needsModal = shouldOpenList && this.hasLongOptionList;
    if (props.reloadOptions || needsModal) {
      event.preventDefault();
      this.loadAndOpenOptionList();
    } else if (props.rejectedInput) {
      // The error must disappear when the user selects the visible option again, but browsers send no event for that.
      this.markVisibleOptionAsChanged();
    }
  }

  /** Loads the options if they are missing, then opens a long list in a modal and a short list in the native select. */
  private async loadAndOpenOptionList() {
    const element = this.select()!.nativeElement;
    // Ionic returns the focus to this element when the modal closes.
    element.focus();
    const hasOptions = await loadMissingOptions(this.props);
    if (!hasOptions) return;
    this.commitOnBlur()?.emitChangedValue();
    if (this.hasLongOptionList) {
      await this.openSheetOrModal();
      return;
    }
    // Renders the loaded options now, before the browser opens the list.
    this.app.tick();
    try {
      element.showPicker();
    } catch {
      // After an API call, some browsers throw an error here, because they open the list only directly after a user
      // action.
    }
  }

  /** Whether a click or key opens the list. While the user types a name, the arrow keys only move the selection. */
  private shouldOpenOptionList(event: MouseEvent | KeyboardEvent): boolean {
    if (!(event instanceof KeyboardEvent) || event.altKey) return true;
    return !this.typeAhead.text && OPENING_KEYS.test(event.key);
  }

  protected onKeydown(event: KeyboardEvent) {
    if (event.key === 'Enter') {
      // Enter must not submit the form.
      event.preventDefault();
    } else if (this.changesTypedName(event)) {
      event.preventDefault();
      this.showMatchingOptionWhileTyping(event);
    } else if (isSelectKey(event)) {
      this.openOptionList(event);
    }
  }

  /**
   * Whether a key changes the option name that the user types. A space at the start does not, because it opens the
   * list.
   */
  private changesTypedName(event: KeyboardEvent): boolean {
    const hasText = !!this.typeAhead.text;
    if (event.key === 'Backspace') return hasText;
    if (event.key === ' ' && !hasText) return false;
    return typesCharacter(event);
  }

  /** Adds the typed character to the search text and shows the matching option. Loads missing options first. */
  private showMatchingOptionWhileTyping(event: KeyboardEvent) {
    this.isKeyboardInput = true;
    this.typeAhead = { text: this.getTypedTextAfterKey(event), lastKeyTime: event.timeStamp };
    if (this.hasMissingOptions) this.loadOptionsForTypedText();
    else this.showTypedOption();
  }

  /**
   * Returns the typed text with the new character at its end. After a pause, the character usually starts a new text.
   */
  private getTypedTextAfterKey({ key, timeStamp }: KeyboardEvent): string {
    const { text, lastKeyTime } = this.typeAhead;
    if (key === 'Backspace') return text.slice(0, -1);
    const continuedText = text + key;
    const isAfterPause = timeStamp - lastKeyTime > TYPE_AHEAD_PAUSE;
    const isTypingName = !!this.getTypedOptionName() || this.hasMissingOptions;
    if (!isAfterPause || isTypingName) return continuedText;
    const continuesName = !!findOption(continuedText, this.visibleOptions);
    return continuesName ? continuedText : key;
  }

  /**
   * Loads the missing options while the user types. After a failed API call, clears the typed text, so that the next
   * key starts a new call.
   */
  private loadOptionsForTypedText() {
    if (this.isWaitingForOptions) return;
    this.isWaitingForOptions = true;
    loadMissingOptions(this.props).then(() => {
      if (this.props.reloadOptions) this.clearTypedText();
    });
  }

  /** Shows the option that matches the typed text in the native select, or the selected option if none matches. */
  private showTypedOption() {
    const element = this.select()!.nativeElement;
    if (!this.typeAhead.text) {
      element.value = this.nativeSelectValue;
      return;
    }
    const match = this.findTypedOption(element.value);
    const isRepeatedKeyWithoutMatch = !match && !!this.getRepeatedlyTypedKey();
    if (isRepeatedKeyWithoutMatch) return;
    element.value = match ? this.toNativeSelectValue(match) : this.nativeSelectValue;
    this.markVisibleOptionAsChanged();
  }

  /**
   * Finds the option that matches the typed text. If the user repeats one key, finds the next match after the visible
   * option.
   */
  private findTypedOption(nativeSelectValue: string): OptionItem | undefined {
    const { visibleOptions } = this;
    const { text } = this.typeAhead;
    const repeatedKey = this.getRepeatedlyTypedKey();
    if (!repeatedKey) return findOption(text, visibleOptions);
    // After the last option, the search continues at the start of the list.
    const nextOptions = [...visibleOptions.slice(Number(nativeSelectValue)), ...visibleOptions];
    return findOption(text, nextOptions) ?? findOption(repeatedKey, nextOptions);
  }

  /**
   * Marks the visible option as changed, because some browsers dispatch no `change` event. The field value is then set
   * on blur.
   */
  private markVisibleOptionAsChanged() {
    dispatchInputEvent(this.select()!.nativeElement);
    this.commitOnBlur()!.hasUnsentChange = true;
  }
}

/**
 * Whether a native select handles the key, such as ArrowDown, Home or F4. With Alt, it handles only ArrowUp and
 * ArrowDown.
 */
const isSelectKey = ({ key, altKey }: KeyboardEvent) =>
  altKey ? /^Arrow(Up|Down)$/.test(key) : /^(Arrow|Page|Home|End|F4| )/.test(key);
