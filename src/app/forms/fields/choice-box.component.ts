import {
  AfterViewChecked,
  ApplicationRef,
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { OptionItem } from '../../api/shared';
import { tellEntry } from '../../common/navigation/begun-forms';
import { isOnScreen } from '../../device/keyboard.service';
import { hasChoices, valueOf } from '../choice-lists.service';
import { FormField } from '../definition';
import { called, TYPING, writes } from '../sheets/typing';
import { FieldButtonDirective, FieldInputDirective } from './field-control.directives';
import { HeldDirective } from './held.directive';

/**
 * The box of a choice. It opens a wheel or a list above the page; where no finger points, one choice is made in the
 * browser's own list.
 */
@Component({
  selector: 'app-choice-box',
  imports: [FieldButtonDirective, FieldInputDirective, HeldDirective, IonIcon],
  // eslint-disable-next-line @angular-eslint/prefer-on-push-component-change-detection -- the kit tells the field alone of changes
  changeDetection: ChangeDetectionStrategy.Eager,
  template: `
    @let props = field().props!;
    @if (isPressed || props['multiple'] || props.disabled) {
      <button [appFieldButton]="field()" [choice]="text()" (click)="opened.emit()">
        <span [class.velmo-placeholder]="!text()">{{ text() || props.placeholder }}</span>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </button>
    } @else {
      <div class="velmo-box">
        <select
          #box
          #entry="appHeld"
          description=""
          [appFieldInput]="field()"
          [appHeld]="chosen"
          (entered)="chose.emit(options[+$event - 1])"
          (focus)="typed.at = 0"
          (keydown)="press($event)"
          (mousedown)="open($event)"
          (change)="isTyped || entry.end()"
          (blur)="field().formControl!.markAsTouched()"
        >
          <option value="0" [hidden]="!clear()" [disabled]="!clear()">
            {{ (chosen === '0' && text()) || props.placeholder }}
          </option>
          @for (option of options; track $index) {
            <option [value]="$index + 1">{{ option.label }}</option>
          }
        </select>
        <ion-icon name="chevron-down" aria-hidden="true" />
      </div>
    }
  `,
})
export class ChoiceBoxComponent implements AfterViewChecked {
  readonly field = input.required<FormField>();
  /** What the field holds, in words. */
  readonly text = input.required<string>();
  /** Whether the choice can be taken back. */
  readonly clear = input.required<boolean>();
  readonly opened = output();
  readonly chose = output<OptionItem | undefined>();

  private readonly app = inject(ApplicationRef);
  protected readonly isPressed = isOnScreen();
  private readonly box = viewChild<ElementRef<HTMLSelectElement>>('box');
  private readonly entry = viewChild(HeldDirective);
  /** The last choice was made with keys: they pass others on their way. */
  protected isTyped = false;
  protected typed = { text: '', at: -Infinity };
  /** Somebody has typed before the choices were there. */
  private isEarly = false;

  constructor() {
    addIcons({ chevronDown });
  }

  protected get options() {
    return ((this.field().props!.options ?? []) as OptionItem[]).filter(({ label }) => label);
  }

  /** The place of the choice that the field holds; 0 for none. */
  protected get chosen() {
    const held = String(valueOf(this.field().formControl!.value));
    return String(this.options.findIndex(({ value }) => String(value) === held) + 1);
  }

  private get isMissing() {
    return !!this.field().props!.again || !this.options.length;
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

  /** Choices that are missing are asked for when somebody wants to see them. */
  protected async open(event: Event) {
    this.isTyped = event.type === 'keydown';
    const { props } = this.field();
    if (!props!.again) return;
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
    if (!this.isEarly) hasChoices(this.field().props);
    this.isEarly = true;
  }

  /** Turns to what is typed, and to nothing else where that is not there. The same letter again leads to the next choice. */
  private turn() {
    const { options } = this;
    const { text } = this.typed;
    const box = this.box()!.nativeElement;
    const isAgain = /^(.)\1+$/u.test(text);
    const found =
      called(text, options) ?? (isAgain && (called(text[0], options.slice(+box.value)) ?? called(text[0], options)));
    box.value = String(text && found ? options.indexOf(found) + 1 : 0);
  }
}
