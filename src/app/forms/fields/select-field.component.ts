import { AfterViewChecked, ApplicationRef, Component, ElementRef, inject, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { OptionItem } from '../../api/shared';
import { cleanText } from '../../common/input-normalization';
import { dispatchInputEvent } from '../../common/navigation/unsaved-forms';
import { hasOnScreenKeyboard, typesCharacter } from '../../device/keyboard.service';
import { ensureOptions, getOptionValue, hasValue } from '../option-lists.service';
import { findOption, findUniqueOption, TYPE_AHEAD_PAUSE } from '../sheets/type-ahead';
import { FieldButtonDirective, FieldInputDirective } from './field-control.directives';
import { CommitOnBlurDirective } from './commit-on-blur.directive';
import { SheetField } from './sheet-field';

/**
 * One key, also repeated, leads from one choice to the next that begins so; that for "لا" writes two letters. Whatever else
 * is typed is a name, and so is a number of several digits.
 */
const REPEATED_KEY = /^(لا|\P{N}|\p{N}$)\1*$/u;

/** Nobody finds one of so many by scrolling. */
const LONG_LIST_LENGTH = 20;

/** The keys that open a list; on a Mac the arrows do. */
const OPENING_KEYS = /Macintosh/.test(navigator.userAgent) ? /^( |F4|Arrow(Up|Down))$/ : /^( |F4)$/;

/**
 * One choice or several. The box opens a wheel or a list above the page; where no finger points, one choice is made in the
 * browser's own list. The model of a picker holds the value, that of a dropdown the whole items.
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
          #box
          #entry="appHeld"
          description=""
          [appFieldInput]="field"
          [appHeld]="selectedIndex"
          (committed)="commitSelection(+$event)"
          (focus)="isWaitingForOptions || resetTypeAhead()"
          (keydown)="onKeydown($event)"
          (mousedown)="$event.button || openOptions($event)"
          (change)="isKeyboardInput ? (entry.isPending ||= !!props.rejectedInput) : entry.commit()"
          (blur)="formControl.markAsTouched()"
        >
          <option value="0" [hidden]="!clearable" [disabled]="!clearable">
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
  private readonly select = viewChild<ElementRef<HTMLSelectElement>>('box');
  private readonly commitOnBlur = viewChild(CommitOnBlurDirective);
  /** The last choice was made with keys: they pass others on their way. */
  protected isKeyboardInput = false;
  /** What has been typed since he came here, and when its last letter was. */
  private typeAhead = { text: '', at: 0 };
  /** Somebody has typed before the choices were there. */
  protected isWaitingForOptions = false;
  /** What the field held and offered when it last refused something. */
  private rejectedState?: string;

  protected get visibleOptions() {
    return ((this.props.options ?? []) as OptionItem[]).filter(({ label }) => label);
  }

  /** The place of the choice that the field holds; 0 for none. */
  protected get selectedIndex() {
    const currentValue = String(getOptionValue(this.formControl.value));
    return String(this.visibleOptions.findIndex(({ value }) => String(value) === currentValue) + 1);
  }

  private get isLongList() {
    return this.visibleOptions.length > LONG_LIST_LENGTH;
  }

  private get hasMissingOptions() {
    return !!this.props.reloadOptions || !this.visibleOptions.length;
  }

  private get valueAndOptions() {
    const optionValues = ((this.props.options ?? []) as OptionItem[]).map(({ value }) => String(value));
    return String([getOptionValue(this.formControl.value), ...optionValues.sort()]);
  }

  ngAfterViewChecked() {
    // the reason ends with what it was about, and with a field that was hidden
    if (this.props.rejectedInput && this.rejectedState !== this.valueAndOptions)
      queueMicrotask(() => this.setRejectedInput());
    if (!this.isWaitingForOptions || this.hasMissingOptions || !this.select()) return;
    this.isWaitingForOptions = false;
    queueMicrotask(() => {
      this.showMatch();
      // he may be elsewhere by now
      if (this.select()?.nativeElement !== document.activeElement) this.commitOnBlur()?.commit();
    });
  }

  protected async openSheet() {
    if (!(await this.sheets.ignoreAfterNavigation(ensureOptions(this.props)))) return;
    const { label, required, multiple, search, triggerDailyEvent } = this.props;
    const { clearable } = this;
    const { value } = this.formControl;
    const options = this.props.options as OptionItem[];
    const isPicker = this.field.type === 'picker';
    if (isPicker && hasOnScreenKeyboard()) {
      const selected = await this.sheets.openOptionSheet(label!, options, value, clearable);
      this.selectOptions(selected === undefined ? selected : options.filter((one) => one.value === selected));
    } else
      this.selectOptions(
        await this.sheets.openSelectModal({
          title: label!,
          options,
          selected: isPicker
            ? this.visibleOptions.slice(+this.selectedIndex - 1, +this.selectedIndex)
            : [value].flat().filter(hasValue),
          clearable: !required,
          multiple: !!multiple,
          search: !!search || (!hasOnScreenKeyboard() && this.isLongList),
          exclusive: triggerDailyEvent ? '8' : undefined,
        }),
      );
    this.formControl.markAsTouched();
  }

  /** Who decides for none has decided: the field then holds null, and no longer nothing at all. */
  protected selectOptions(items?: OptionItem[]) {
    // whoever has looked what there is may leave it so
    if (items || !this.props.required) this.setRejectedInput();
    if (!items) return;
    const [item = null] = items;
    const currentValue = [getOptionValue(this.formControl.value)].flat().join();
    if (item && currentValue === items.map(({ value }) => value).join()) this.props.onReselect?.();
    else if (this.props['multiple']) this.setValue(items);
    else this.setValue(this.field.type === 'picker' ? (item?.value ?? null) : item);
  }

  /** A name counts where it names one choice. Otherwise it stands below the box, which keeps what it held. */
  protected commitSelection(optionIndex: number) {
    const { typedName, visibleOptions } = this;
    this.resetTypeAhead();
    const item = typedName ? findUniqueOption(cleanText(typedName), visibleOptions) : visibleOptions[optionIndex - 1];
    if (item) this.selectOptions([item]);
    else if (typedName || this.selectedIndex === '0') this.setRejectedInput(typedName);
    else this.selectOptions([]);
  }

  private setRejectedInput(text = '') {
    if (!text && !this.props.rejectedInput) return;
    this.props.rejectedInput = text ? { text, errorKey: 'forms.validations.chooseFromList' } : undefined;
    this.rejectedState = this.valueAndOptions;
    this.formControl.updateValueAndValidity();
  }

  protected resetTypeAhead() {
    this.typeAhead = { text: '', at: 0 };
    this.isWaitingForOptions = false;
  }

  private get repeatedKey() {
    return REPEATED_KEY.exec(this.typeAhead.text)?.[1];
  }

  private get typedName() {
    return this.repeatedKey ? '' : this.typeAhead.text;
  }

  /** A long list opens as the one that can be searched, and choices that are missing are asked for. */
  protected async openOptions(event: MouseEvent | KeyboardEvent) {
    const { props } = this;
    const element = this.select()!.nativeElement;
    this.isKeyboardInput = event instanceof KeyboardEvent;
    // behind a letter the arrows go on from what the box shows; a list begins with what is chosen
    const opensList =
      !(event instanceof KeyboardEvent) || event.altKey || (!this.typeAhead.text && OPENING_KEYS.test(event.key));
    if (opensList && this.typedName) element.value = this.selectedIndex;
    this.resetTypeAhead();
    // what he finds in the browser's list counts, also where it is what the box shows already
    if (!props.reloadOptions && !(opensList && this.isLongList))
      return void (props.rejectedInput && this.markPending());
    event.preventDefault();
    // whoever closes the list is back here
    element.focus();
    if (!(await ensureOptions(props))) return;
    this.commitOnBlur()?.commit();
    if (this.isLongList) return this.openSheet();
    this.app.tick();
    try {
      element.showPicker();
    } catch {
      // some browsers open a list only under the press itself
    }
  }

  protected onKeydown(event: KeyboardEvent) {
    const { key, timeStamp, altKey } = event;
    // only the button sends a form
    if (key === 'Enter') return event.preventDefault();
    const { text, at } = this.typeAhead;
    const isBackspace = key === 'Backspace' && !!text;
    if (!isBackspace && (!typesCharacter(event) || (!text && key === ' ')))
      // with Alt the others are the browser's own, such as its way back
      return void ((altKey ? /^Arrow(Up|Down)$/ : /^(Arrow|Page|Home|End|F4| )/).test(key) && this.openOptions(event));
    event.preventDefault();
    this.isKeyboardInput = true;
    // letters that come late are no new word, unless he goes from one choice to another
    const startsNewText =
      timeStamp - at > TYPE_AHEAD_PAUSE &&
      !this.typedName &&
      !this.hasMissingOptions &&
      !findOption(text + key, this.visibleOptions);
    this.typeAhead = { text: isBackspace ? text.slice(0, -1) : startsNewText ? key : text + key, at: timeStamp };
    if (!this.hasMissingOptions) return this.showMatch();
    // where they cannot be read, the next letter asks again
    if (!this.isWaitingForOptions)
      ensureOptions(this.props).then(() => this.props.reloadOptions && this.resetTypeAhead());
    this.isWaitingForOptions = true;
  }

  /** While somebody types, the box shows the first choice that begins so. A key that leads nowhere changes nothing. */
  private showMatch() {
    const { visibleOptions, typedName, repeatedKey } = this;
    const { text } = this.typeAhead;
    const element = this.select()!.nativeElement;
    const searchOrder = typedName ? visibleOptions : [...visibleOptions.slice(+element.value), ...visibleOptions];
    const match = text
      ? (findOption(text, searchOrder) ?? (repeatedKey ? findOption(repeatedKey, searchOrder) : undefined))
      : undefined;
    if (text && !typedName && !match) return;
    element.value = match ? String(visibleOptions.indexOf(match) + 1) : this.selectedIndex;
    if (text) this.markPending();
  }

  /** What is typed has to be read, also where the box shows the same. */
  private markPending() {
    dispatchInputEvent(this.select()!.nativeElement);
    this.commitOnBlur()!.isPending = true;
  }
}
