import { AfterViewChecked, ApplicationRef, Component, ElementRef, inject, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { OptionItem } from '../../api/shared';
import { tellEntry } from '../../common/navigation/begun-forms';
import { isOnScreen } from '../../device/keyboard.service';
import { hasChoices, isMade, valueOf } from '../choice-lists.service';
import { called, TYPING, writes } from '../sheets/typing';
import { FieldButtonDirective, FieldInputDirective } from './field-control.directives';
import { HeldDirective } from './held.directive';
import { SheetField } from './sheet-field';

/**
 * One choice or several. The box opens a wheel or a list above the page; where no finger points, one choice is made in the
 * browser's own list. The model of a picker holds the value, that of a dropdown the whole items.
 */
@Component({
  selector: 'app-choice-field',
  imports: [FieldButtonDirective, FieldInputDirective, HeldDirective, IonIcon],
  template: `
    @if (isPressed || props['multiple'] || props.disabled) {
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
          (entered)="choose(choices.slice(+$event - 1, +$event))"
          (focus)="typed.at = 0"
          (keydown)="press($event)"
          (mousedown)="open($event)"
          (change)="isTyped || entry.end()"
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
  protected readonly isPressed = isOnScreen();
  private readonly box = viewChild<ElementRef<HTMLSelectElement>>('box');
  private readonly entry = viewChild(HeldDirective);
  /** The last choice was made with keys: they pass others on their way. */
  protected isTyped = false;
  protected typed = { text: '', at: -Infinity };
  /** Somebody has typed before the choices were there. */
  private isEarly = false;

  protected get choices() {
    return ((this.props.options ?? []) as OptionItem[]).filter(({ label }) => label);
  }

  /** The place of the choice that the field holds; 0 for none. */
  protected get chosen() {
    const held = String(valueOf(this.formControl.value));
    return String(this.choices.findIndex(({ value }) => String(value) === held) + 1);
  }

  private get isMissing() {
    return !!this.props.again || !this.choices.length;
  }

  ngAfterViewChecked() {
    if (!this.isEarly || this.isMissing) return;
    this.isEarly = false;
    this.turn();
    queueMicrotask(() => {
      const box = this.box()?.nativeElement;
      tellEntry(box);
      // he may be elsewhere by now
      if (box !== document.activeElement) this.entry()?.end();
    });
  }

  protected async openSheet() {
    if (!(await this.sheets.whileHere(hasChoices(this.props)))) return;
    const { label, required, multiple, search, triggerDailyEvent } = this.props;
    const { clear } = this;
    const { value } = this.formControl;
    const options = this.props.options as OptionItem[];
    if (this.field.type === 'picker') {
      const chosen = await this.sheets.chooseOption(label!, options, value, clear);
      this.choose(chosen === undefined ? chosen : options.filter((one) => one.value === chosen));
    } else
      this.choose(
        await this.sheets.chooseItems({
          title: label!,
          options,
          chosen: [value].flat().filter(isMade),
          clear: !required,
          multiple: !!multiple,
          search: !!search,
          exclusive: triggerDailyEvent ? '8' : undefined,
        }),
      );
    this.formControl.markAsTouched();
  }

  /** Who decides for none has decided: the field then holds null, and no longer nothing at all. */
  protected choose(items?: OptionItem[]) {
    if (!items) return;
    const [item = null] = items;
    const held = [valueOf(this.formControl.value)].flat().join();
    if (item && held === items.map(({ value }) => value).join()) this.props.repeat?.();
    else if (this.props['multiple']) this.take(items);
    else this.take(this.field.type === 'picker' ? (item?.value ?? null) : item);
  }

  /** Choices that are missing are asked for when somebody wants to see them. */
  protected async open(event: Event) {
    this.isTyped = event.type === 'keydown';
    const { props } = this;
    if (!props.again) return;
    event.preventDefault();
    if (!(await hasChoices(props))) return;
    this.app.tick();
    try {
      this.box()?.nativeElement.showPicker();
    } catch {
      // some browsers open a list only under the press itself
    }
  }

  protected press(event: KeyboardEvent) {
    const { key, timeStamp } = event;
    // only the button sends a form
    if (key === 'Enter') return event.preventDefault();
    const text = timeStamp - this.typed.at < TYPING ? this.typed.text : '';
    const isErased = key === 'Backspace';
    if (!(isErased || writes(event)) || (!text && key === ' '))
      return void (/^(Tab|Shift|Escape)$/.test(key) || this.open(event));
    event.preventDefault();
    this.isTyped = true;
    this.typed = { text: isErased ? text.slice(0, -1) : text + key, at: timeStamp };
    tellEntry(this.box()!.nativeElement);
    if (!this.isMissing) return this.turn();
    if (!this.isEarly) hasChoices(this.props);
    this.isEarly = true;
  }

  /** Turns to what is typed, and to nothing else where that is not there. The same letter again leads to the next choice. */
  private turn() {
    const { choices } = this;
    const { text } = this.typed;
    const box = this.box()!.nativeElement;
    const isAgain = /^(.)\1+$/u.test(text);
    const found =
      called(text, choices) ?? (isAgain && (called(text[0], choices.slice(+box.value)) ?? called(text[0], choices)));
    box.value = String(text && found ? choices.indexOf(found) + 1 : 0);
  }
}
