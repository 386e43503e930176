import { AfterViewChecked, ApplicationRef, Component, ElementRef, inject, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { OptionItem } from '../../api/shared';
import { clean } from '../../common/entries';
import { tellEntry } from '../../common/navigation/begun-forms';
import { isOnScreen, writes } from '../../device/keyboard.service';
import { hasChoices, isMade, valueOf } from '../choice-lists.service';
import { called, named, TYPING } from '../sheets/typing';
import { FieldButtonDirective, FieldInputDirective } from './field-control.directives';
import { HeldDirective } from './held.directive';
import { SheetField } from './sheet-field';

/**
 * One key, also repeated, leads from one choice to the next that begins so; that for "لا" writes two letters. Whatever else
 * is typed is a name, and so is a number of several digits.
 */
const KEY = /^(لا|\P{N}|\p{N}$)\1*$/u;

/** Nobody finds one of so many by scrolling. */
const LONG = 20;

/** The keys that open a list; on a Mac the arrows do. */
const OPENING = /Macintosh/.test(navigator.userAgent) ? /^( |F4|Arrow(Up|Down))$/ : /^( |F4)$/;

/**
 * One choice or several. The box opens a wheel or a list above the page; where no finger points, one choice is made in the
 * browser's own list. The model of a picker holds the value, that of a dropdown the whole items.
 */
@Component({
  selector: 'app-choice-field',
  imports: [FieldButtonDirective, FieldInputDirective, HeldDirective, IonIcon],
  template: `
    @if (isPressed() || props['multiple'] || props.disabled) {
      <button [appFieldButton]="field" [choice]="text" (click)="openSheet()">
        <span [class.velmo-placeholder]="!text">{{ text || props.placeholder }}</span>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </button>
    } @else {
      <div class="velmo-box">
        <select
          #box
          #entry="appHeld"
          description=""
          [appFieldInput]="field"
          [appHeld]="chosen"
          (entered)="enter(+$event)"
          (focus)="isEarly || forget()"
          (keydown)="press($event)"
          (mousedown)="$event.button || open($event)"
          (change)="isTyped ? (entry.isOpen ||= !!props.refused) : entry.end()"
          (blur)="formControl.markAsTouched()"
        >
          <option value="0" [hidden]="!clear" [disabled]="!clear">
            {{ (chosen === '0' && text) || props.placeholder }}
          </option>
          @for (option of choices; track $index) {
            <option [value]="$index + 1">{{ option.label }}</option>
          }
        </select>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </div>
    }
  `,
})
export class ChoiceFieldComponent extends SheetField implements AfterViewChecked {
  private readonly app = inject(ApplicationRef);
  protected readonly isPressed = isOnScreen;
  private readonly box = viewChild<ElementRef<HTMLSelectElement>>('box');
  private readonly entry = viewChild(HeldDirective);
  /** The last choice was made with keys: they pass others on their way. */
  protected isTyped = false;
  /** What has been typed since he came here, and when its last letter was. */
  private typed = { text: '', at: 0 };
  /** Somebody has typed before the choices were there. */
  protected isEarly = false;
  /** What the field held and offered when it last refused something. */
  private refusedOver?: string;

  protected get choices() {
    return ((this.props.options ?? []) as OptionItem[]).filter(({ label }) => label);
  }

  /** The place of the choice that the field holds; 0 for none. */
  protected get chosen() {
    const held = String(valueOf(this.formControl.value));
    return String(this.choices.findIndex(({ value }) => String(value) === held) + 1);
  }

  private get isLong() {
    return this.choices.length > LONG;
  }

  private get isMissing() {
    return !!this.props.again || !this.choices.length;
  }

  private get values() {
    const offered = ((this.props.options ?? []) as OptionItem[]).map(({ value }) => String(value));
    return String([valueOf(this.formControl.value), ...offered.sort()]);
  }

  ngAfterViewChecked() {
    // the reason ends with what it was about, and with a field that was hidden
    if (this.props.refused && this.refusedOver !== this.values) queueMicrotask(() => this.refuse());
    if (!this.isEarly || this.isMissing || !this.box()) return;
    this.isEarly = false;
    queueMicrotask(() => {
      this.turn();
      // he may be elsewhere by now
      if (this.box()?.nativeElement !== document.activeElement) this.entry()?.end();
    });
  }

  protected async openSheet() {
    if (!(await this.sheets.whileHere(hasChoices(this.props)))) return;
    const { label, required, multiple, search, triggerDailyEvent } = this.props;
    const { clear } = this;
    const { value } = this.formControl;
    const options = this.props.options as OptionItem[];
    const isPicker = this.field.type === 'picker';
    if (isPicker && isOnScreen()) {
      const chosen = await this.sheets.chooseOption(label!, options, value, clear);
      this.choose(chosen === undefined ? chosen : options.filter((one) => one.value === chosen));
    } else
      this.choose(
        await this.sheets.chooseItems({
          title: label!,
          options,
          chosen: isPicker ? this.choices.slice(+this.chosen - 1, +this.chosen) : [value].flat().filter(isMade),
          clear: !required,
          multiple: !!multiple,
          search: !!search || (!isOnScreen() && this.isLong),
          exclusive: triggerDailyEvent ? '8' : undefined,
        }),
      );
    this.formControl.markAsTouched();
  }

  /** Who decides for none has decided: the field then holds null, and no longer nothing at all. */
  protected choose(items?: OptionItem[]) {
    // whoever has looked what there is may leave it so
    if (items || !this.props.required) this.refuse();
    if (!items) return;
    const [item = null] = items;
    const held = [valueOf(this.formControl.value)].flat().join();
    if (item && held === items.map(({ value }) => value).join()) this.props.repeat?.();
    else if (this.props['multiple']) this.take(items);
    else this.take(this.field.type === 'picker' ? (item?.value ?? null) : item);
  }

  /** A name counts where it names one choice. Otherwise it stands below the box, which keeps what it held. */
  protected enter(place: number) {
    const { name, choices } = this;
    this.forget();
    const item = name ? named(clean(name), choices) : choices[place - 1];
    if (item) this.choose([item]);
    else if (name || this.chosen === '0') this.refuse(name);
    else this.choose([]);
  }

  private refuse(text = '') {
    if (!text && !this.props.refused) return;
    this.props.refused = text ? { text, reason: 'forms.validations.chooseFromList' } : undefined;
    this.refusedOver = this.values;
    this.formControl.updateValueAndValidity();
  }

  protected forget() {
    this.typed = { text: '', at: 0 };
    this.isEarly = false;
  }

  private get sign() {
    return KEY.exec(this.typed.text)?.[1];
  }

  private get name() {
    return this.sign ? '' : this.typed.text;
  }

  /** A long list opens as the one that can be searched, and choices that are missing are asked for. */
  protected async open(event: MouseEvent | KeyboardEvent) {
    const { props } = this;
    const box = this.box()!.nativeElement;
    this.isTyped = event instanceof KeyboardEvent;
    // behind a letter the arrows go on from what the box shows; a list begins with what is chosen
    const opens = !(event instanceof KeyboardEvent) || event.altKey || (!this.typed.text && OPENING.test(event.key));
    if (opens && this.name) box.value = this.chosen;
    this.forget();
    // what he finds in the browser's list counts, also where it is what the box shows already
    if (!props.again && !(opens && this.isLong)) return void (props.refused && this.begin());
    event.preventDefault();
    // whoever closes the list is back here
    box.focus();
    if (!(await hasChoices(props))) return;
    this.entry()?.end();
    if (this.isLong) return this.openSheet();
    this.app.tick();
    try {
      box.showPicker();
    } catch {
      // some browsers open a list only under the press itself
    }
  }

  protected press(event: KeyboardEvent) {
    const { key, timeStamp, altKey } = event;
    // only the button sends a form
    if (key === 'Enter') return event.preventDefault();
    const { text, at } = this.typed;
    const isErased = key === 'Backspace' && !!text;
    if (!isErased && (!writes(event) || (!text && key === ' ')))
      // with Alt the others are the browser's own, such as its way back
      return void ((altKey ? /^Arrow(Up|Down)$/ : /^(Arrow|Page|Home|End|F4| )/).test(key) && this.open(event));
    event.preventDefault();
    this.isTyped = true;
    // letters that come late are no new word, unless he goes from one choice to another
    const isNew = timeStamp - at > TYPING && !this.name && !this.isMissing && !called(text + key, this.choices);
    this.typed = { text: isErased ? text.slice(0, -1) : isNew ? key : text + key, at: timeStamp };
    if (!this.isMissing) return this.turn();
    // where they cannot be read, the next letter asks again
    if (!this.isEarly) hasChoices(this.props).then(() => this.props.again && this.forget());
    this.isEarly = true;
  }

  /** While somebody types, the box shows the first choice that begins so. A key that leads nowhere changes nothing. */
  private turn() {
    const { choices, name, sign } = this;
    const { text } = this.typed;
    const box = this.box()!.nativeElement;
    const order = name ? choices : [...choices.slice(+box.value), ...choices];
    const found = text ? (called(text, order) ?? (sign ? called(sign, order) : undefined)) : undefined;
    if (text && !name && !found) return;
    box.value = found ? String(choices.indexOf(found) + 1) : this.chosen;
    if (text) this.begin();
  }

  /** What is typed has to be read, also where the box shows the same. */
  private begin() {
    tellEntry(this.box()!.nativeElement);
    this.entry()!.isOpen = true;
  }
}
