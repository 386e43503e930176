import { AfterViewChecked, ApplicationRef, Component, ElementRef, inject, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { OptionItem } from '../../api/shared';
import { cleanText } from '../../common/input-normalization';
import { dispatchInputEvent } from '../../common/navigation/unsaved-forms';
import { hasOnScreenKeyboard, typesCharacter } from '../../device/keyboard.service';
import { FieldProps } from '../form-definition';
import { getOptionValue, hasValue, loadMissingOptions } from '../option-lists.service';
import { findOption, findUniqueOption, TYPE_AHEAD_PAUSE } from '../sheets/type-ahead';
import { FieldButtonDirective, FieldInputDirective } from './field-control.directives';
import { CommitOnBlurDirective } from './commit-on-blur.directive';
import { SheetField } from './sheet-field';

/**
 * Matches a single key that is pressed once or repeatedly. It moves to the next option that starts with this letter, as
 * in a native select. Arabic keyboards have one key for the two letters "لا". Several digits are a number and do not
 * match.
 */
const REPEATED_KEY = /^(لا|\P{N}|\p{N}$)\1*$/u;

/** Number of options above which the list opens in a modal with a search. */
const LONG_LIST_LENGTH = 20;

/** Matches the keys that open the list of a native select. On macOS, the arrow keys open it, too. */
const OPENING_KEYS = /Macintosh/.test(navigator.userAgent) ? /^( |F4|Arrow(Up|Down))$/ : /^( |F4)$/;

/**
 * Form field for one option or several. On touch devices it opens a sheet or a modal. With mouse and keyboard it is a
 * native select. The value of a `picker` is the value of the option, the value of a `dropdown` is the whole option.
 */
@Component({
  selector: 'app-choice-field',
  imports: [FieldButtonDirective, FieldInputDirective, CommitOnBlurDirective, IonIcon],
  template: `
    @if (shouldOpenModal() || props['multiple'] || props.disabled) {
      <button [appFieldButton]="field" [valueText]="valueText" (click)="openSheet()">
        <span [class.velmo-placeholder]="!valueText">{{ valueText || props.placeholder }}</span>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </button>
    } @else {
      <div class="velmo-box">
        <select
          #select
          description=""
          [appFieldInput]="field"
          [appHeld]="selectedIndex"
          (committed)="commitSelection(+$event)"
          (focus)="onFocus()"
          (keydown)="onKeydown($event)"
          (mousedown)="onMousedown($event)"
          (change)="onChange()"
          (blur)="formControl.markAsTouched()"
        >
          <option value="0" [hidden]="!isClearable" [disabled]="!isClearable">
            {{ (selectedIndex === '0' && valueText) || props.placeholder }}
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
  /** Whether the user last changed the selection with the keyboard. */
  private isKeyboardInput = false;
  /** The text that the user types to find an option, and the event time of the last key. */
  private typeAhead = { text: '', at: 0 };
  /** Whether the user has typed a text while the options were missing. */
  private isWaitingForOptions = false;
  /** The value and options for which the current error was shown. The error disappears when they change. */
  private rejectedState?: string;

  protected get visibleOptions() {
    return ((this.props.options ?? []) as OptionItem[]).filter(({ label }) => label);
  }

  /**
   * The value of the native select: the position of the current option, starting with 1, or 0 if no option is selected.
   */
  protected get selectedIndex() {
    const currentValue = String(getOptionValue(this.formControl.value));
    return String(this.visibleOptions.findIndex(({ value }) => String(value) === currentValue) + 1);
  }

  private get isPicker() {
    return this.field.type === 'picker';
  }

  private get isLongList() {
    return this.visibleOptions.length > LONG_LIST_LENGTH;
  }

  private get hasMissingOptions() {
    return !!this.props.reloadOptions || !this.visibleOptions.length;
  }

  /** The current value and all option values as one string, to detect changes. */
  private get valueAndOptions() {
    const optionValues = ((this.props.options ?? []) as OptionItem[]).map(({ value }) => String(value));
    return String([getOptionValue(this.formControl.value), ...optionValues.sort()]);
  }

  /** Clears an outdated error, and finds the typed option when the missing options have loaded. */
  ngAfterViewChecked() {
    // Angular allows no changes while it checks the view, so they follow in a microtask.
    const isErrorOutdated = !!this.props.rejectedInput && this.rejectedState !== this.valueAndOptions;
    if (isErrorOutdated) queueMicrotask(() => this.clearRejectedInput());

    const canFindTypedOption = this.isWaitingForOptions && !this.hasMissingOptions && !!this.select();
    if (!canFindTypedOption) return;
    this.isWaitingForOptions = false;
    queueMicrotask(() => {
      this.showMatchingOption();
      const hasFocus = this.select()?.nativeElement === document.activeElement;
      if (!hasFocus) this.commitOnBlur()?.commit();
    });
  }

  /** Lets the user select in a sheet or modal. Loads missing options first. */
  protected async openSheet() {
    const hasOptions = await this.sheets.ignoreAfterNavigation(loadMissingOptions(this.props));
    if (!hasOptions) return;
    if (this.isPicker && hasOnScreenKeyboard()) {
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
    return this.sheets.openOptionSheet(this.props.label!, options, this.formControl.value, this.isClearable);
  }

  private openSelectModal() {
    const { label, options, required, multiple, search, triggerDailyEvent } = this.props;
    const position = Number(this.selectedIndex);
    return this.sheets.openSelectModal({
      title: label!,
      options: options as OptionItem[],
      selected: this.isPicker
        ? this.visibleOptions.slice(position - 1, position)
        : [this.formControl.value].flat().filter(hasValue),
      clearable: !required,
      multiple: !!multiple,
      search: !!search || (!hasOnScreenKeyboard() && this.isLongList),
      exclusive: triggerDailyEvent ? '8' : undefined,
    });
  }

  /**
   * Sets the value to the selected options. An empty list clears the value, `undefined` keeps it because the user has
   * cancelled.
   */
  protected selectOptions(items?: OptionItem[]) {
    // An optional field needs no selection, so its error disappears even if the user cancels.
    const shouldClearError = !!items || !this.props.required;
    if (shouldClearError) this.clearRejectedInput();
    if (!items) return;
    const currentValue = [getOptionValue(this.formControl.value)].flat().join();
    const isCurrentSelection = items.length > 0 && currentValue === items.map(({ value }) => value).join();
    if (isCurrentSelection) this.props.onReselect?.();
    else this.setValue(this.toFieldValue(items));
  }

  /** Converts options to the value that this type of field stores. An empty field stores null. */
  private toFieldValue(items: OptionItem[]) {
    if (this.props['multiple']) return items;
    const [item = null] = items;
    return this.isPicker ? (item?.value ?? null) : item;
  }

  /**
   * Sets the option that the user typed or selected in the native select. Shows an error if a typed name is ambiguous.
   */
  protected commitSelection(optionIndex: number) {
    const { typedName, visibleOptions } = this;
    this.resetTypeAhead();
    if (typedName) {
      const match = findUniqueOption(cleanText(typedName), visibleOptions);
      if (match) this.selectOptions([match]);
      else this.rejectInput(typedName);
      return;
    }
    const selectedOption = visibleOptions[optionIndex - 1];
    const isAlreadyEmpty = this.selectedIndex === '0';
    if (selectedOption) this.selectOptions([selectedOption]);
    else if (isAlreadyEmpty) this.clearRejectedInput();
    else this.selectOptions([]);
  }

  /** Shows a validation error for a typed name. The field keeps its value. */
  private rejectInput(text: string) {
    this.setRejectedInput({ text, errorKey: 'forms.validations.chooseFromList' });
  }

  private clearRejectedInput() {
    if (this.props.rejectedInput) this.setRejectedInput(undefined);
  }

  private setRejectedInput(rejectedInput: FieldProps['rejectedInput']) {
    this.props.rejectedInput = rejectedInput;
    this.rejectedState = this.valueAndOptions;
    this.formControl.updateValueAndValidity();
  }

  private resetTypeAhead() {
    this.typeAhead = { text: '', at: 0 };
    this.isWaitingForOptions = false;
  }

  /** The key that the user presses repeatedly to move through the options, if any. */
  private get repeatedKey(): string | undefined {
    return REPEATED_KEY.exec(this.typeAhead.text)?.[1];
  }

  /** The typed text if it is the name of an option, not a repeated key. */
  private get typedName() {
    return this.repeatedKey ? '' : this.typeAhead.text;
  }

  protected onFocus() {
    if (!this.isWaitingForOptions) this.resetTypeAhead();
  }

  protected onMousedown(event: MouseEvent) {
    const isMainButton = event.button === 0;
    if (isMainButton) this.openOptions(event);
  }

  /**
   * Sets an option at once if the user has clicked it. The arrow keys only pass it, so their selection is set on blur.
   */
  protected onChange() {
    const commitOnBlur = this.commitOnBlur()!;
    if (!this.isKeyboardInput) commitOnBlur.commit();
    else if (this.props.rejectedInput) commitOnBlur.isPending = true;
  }

  /**
   * Handles a click or key that opens the list or moves the selection. Loads missing options first, and opens a long
   * list in a modal with a search. In all other cases the browser handles the event.
   */
  private async openOptions(event: MouseEvent | KeyboardEvent) {
    const { props } = this;
    const element = this.select()!.nativeElement;
    const shouldOpenList = this.shouldOpenList(event);
    this.isKeyboardInput = event instanceof KeyboardEvent;
    // The list starts at the current value, not at the option that matches the typed name.
    if (shouldOpenList && this.typedName) element.value = this.selectedIndex;
    this.resetTypeAhead();

    const needsModal = shouldOpenList && this.isLongList;
    if (!props.reloadOptions && !needsModal) {
      // Selecting the visible option again must clear the error, but browsers send no event for that.
      if (props.rejectedInput) this.markPending();
      return;
    }

    event.preventDefault();
    // The focus returns to this element when the modal closes.
    element.focus();
    const hasOptions = await loadMissingOptions(props);
    if (!hasOptions) return;
    this.commitOnBlur()?.commit();
    if (this.isLongList) {
      await this.openSheet();
      return;
    }
    this.app.tick();
    try {
      element.showPicker();
    } catch {
      // Some browsers allow this only directly in the event handler, not after loading.
    }
  }

  /** Whether a click or key opens the list. While the user types a name, the arrow keys only move the selection. */
  private shouldOpenList(event: MouseEvent | KeyboardEvent): boolean {
    if (!(event instanceof KeyboardEvent) || event.altKey) return true;
    return !this.typeAhead.text && OPENING_KEYS.test(event.key);
  }

  /** Finds an option while the user types its name. Other keys move the selection or open the list. */
  protected onKeydown(event: KeyboardEvent) {
    const { key, timeStamp } = event;
    if (key === 'Enter') {
      // Enter must not submit the form.
      event.preventDefault();
      return;
    }
    const hasText = !!this.typeAhead.text;
    const deletesCharacter = hasText && key === 'Backspace';
    const addsCharacter = typesCharacter(event) && (hasText || key !== ' ');
    if (!deletesCharacter && !addsCharacter) {
      if (isSelectKey(event)) this.openOptions(event);
      return;
    }

    event.preventDefault();
    this.isKeyboardInput = true;
    this.typeAhead = { text: this.getTypedText(event), at: timeStamp };
    if (this.hasMissingOptions) this.loadOptionsForTypedText();
    else this.showMatchingOption();
  }

  /** Returns the typed text after a key. A pause does not end a typed name, so that slow typists can finish it. */
  private getTypedText({ key, timeStamp }: KeyboardEvent): string {
    const { text, at } = this.typeAhead;
    if (key === 'Backspace') return text.slice(0, -1);
    const isAfterPause = timeStamp - at > TYPE_AHEAD_PAUSE;
    const canStartNewText = isAfterPause && !this.typedName && !this.hasMissingOptions;
    const startsNewText = canStartNewText && !findOption(text + key, this.visibleOptions);
    return startsNewText ? key : text + key;
  }

  /** Loads the missing options. Clears the typed text if that fails, so that the next key tries again. */
  private loadOptionsForTypedText() {
    if (this.isWaitingForOptions) return;
    this.isWaitingForOptions = true;
    loadMissingOptions(this.props).then(() => {
      if (this.props.reloadOptions) this.resetTypeAhead();
    });
  }

  /** Shows the option that matches the typed text. A repeated key without a match changes nothing. */
  private showMatchingOption() {
    const element = this.select()!.nativeElement;
    if (!this.typeAhead.text) {
      element.value = this.selectedIndex;
      return;
    }
    const match = this.findTypedOption(Number(element.value));
    if (!match && this.repeatedKey) return;
    element.value = match ? String(this.visibleOptions.indexOf(match) + 1) : this.selectedIndex;
    this.markPending();
  }

  /** Finds the option that matches the typed text. A repeated key finds the next match after the visible option. */
  private findTypedOption(visibleIndex: number): OptionItem | undefined {
    const { visibleOptions, repeatedKey } = this;
    const { text } = this.typeAhead;
    if (!repeatedKey) return findOption(text, visibleOptions);
    const optionsFromCurrent = [...visibleOptions.slice(visibleIndex), ...visibleOptions];
    return findOption(text, optionsFromCurrent) ?? findOption(repeatedKey, optionsFromCurrent);
  }

  /** Makes sure that the selection is committed on blur, even if the browser reports no change. */
  private markPending() {
    dispatchInputEvent(this.select()!.nativeElement);
    this.commitOnBlur()!.isPending = true;
  }
}

/** Whether a key opens a native select or moves its selection. With Alt, only the vertical arrow keys do. */
const isSelectKey = ({ key, altKey }: KeyboardEvent) =>
  altKey ? /^Arrow(Up|Down)$/.test(key) : /^(Arrow|Page|Home|End|F4| )/.test(key);
