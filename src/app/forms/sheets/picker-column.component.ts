import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  model,
  viewChild,
} from '@angular/core';
import { getSearchWords } from '../../common/input-normalization';
import { PlainTextDirective } from '../../common/page/plain-text.directive';

type Value = string | number;

interface Option {
  value?: Value;
  label?: Value;
}

/** A scrollable column of options, as in a date picker. The option in the middle is selected. */
@Component({
  selector: 'app-wheel',
  imports: [PlainTextDirective],
  template: `
    <!--
      The class tells Ionic that a swipe scrolls this column instead of closing the sheet. The first option has the
      highest aria-valuenow, because screen readers send ArrowUp to increase the value.
    -->
    <div
      #rows
      class="ion-content-scroll-host"
      role="slider"
      tabindex="0"
      aria-orientation="vertical"
      aria-valuemin="0"
      [attr.aria-label]="label()"
      [attr.aria-valuemax]="options().length - 1"
      [attr.aria-valuenow]="options().length - 1 - selectedIndex()"
      [attr.aria-valuetext]="options()[selectedIndex()]?.label"
      (click)="selectTappedRow($event)"
      (keydown)="onKeydown($event)"
      (focus)="typedText = ''"
    >
      @for (option of options(); track option.value) {
        <div [class.is-chosen]="$index === selectedIndex()" [appPlainText]="option.label"></div>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      position: relative;
      flex: 1;
      overflow: hidden;
      border-radius: var(--velmo-radius-sm);
      text-align: center;
    }
    :host(:has(:focus-visible)) {
      outline: 3px solid var(--velmo-focus);
      outline-offset: -3px;
    }
    /* The height of five rows with any font size. */
    :host::before {
      display: block;
      padding-block: calc(5 * var(--velmo-space-3));
      content: '\\a\\a\\a\\a\\a';
      white-space: pre;
    }
    /* The height of three rows on low screens. */
    @media (max-height: 500px) {
      :host::before {
        padding-block: calc(3 * var(--velmo-space-3));
        content: '\\a\\a\\a';
      }
    }
    [role] {
      position: absolute;
      inset: 0;
      overflow-y: auto;
      overscroll-behavior: contain;
      outline: 0;
      mask: linear-gradient(rgb(0 0 0 / 75%), #000 30%, #000 70%, rgb(0 0 0 / 75%));
      scroll-snap-type: y mandatory;
      scrollbar-width: none;
    }
    [role]::before,
    [role]::after {
      display: block;
      height: 50%;
      content: '';
    }
    [role] > div {
      margin-inline: 3px; /* Leaves space for the outline. */
      padding: var(--velmo-space-3) 1px;
      border-radius: var(--velmo-radius-sm);
      overflow-wrap: anywhere;
      unicode-bidi: plaintext;
      scroll-snap-align: center;
    }
    .is-chosen {
      background: var(--velmo-tint);
      color: var(--velmo-link);
    }
  `,
})
export class PickerColumnComponent {
  readonly label = input.required<string>();
  readonly options = input.required<Option[]>();
  readonly value = model.required<Value | undefined>();

  protected readonly selectedIndex = computed(() => {
    const value = this.value();
    const index = this.options().findIndex((option) => option.value === value);
    return Math.max(0, index);
  });
  /** The text that the user types to select an option, such as "12" or "May". */
  protected typedText = '';

  private readonly rows = viewChild.required<ElementRef<HTMLElement>>('rows');

  constructor() {
    // The column gets its size when the sheet opens, and a new one when the user rotates the phone.
    const resizeObserver = new ResizeObserver(() => this.showSelectedRow());
    afterNextRender(() => resizeObserver.observe(this.rows().nativeElement));
    inject(DestroyRef).onDestroy(() => resizeObserver.disconnect());
  }

  /** Scrolls to the selected option. Runs when the column becomes visible, and when its size changes. */
  private showSelectedRow() {
    const rows = this.rows().nativeElement;
    const isVisible = rows.clientHeight > 0;
    if (!isVisible) return;
    this.scrollToRow(this.selectedIndex());
    // Does not listen earlier, because browsers scroll to the first row when the column becomes visible. This would select
    // the first option.
    rows.onscroll = () => this.selectCenteredRow();
  }

  /** Selects the option in the middle of the column, also while the column is still scrolling. */
  private selectCenteredRow() {
    const { children, clientHeight, scrollTop } = this.rows().nativeElement;
    const middle = scrollTop + clientHeight / 2;
    const rows = [...children] as HTMLElement[];
    const centeredIndex = rows.findIndex((row) => row.offsetTop + row.offsetHeight > middle);
    // At the end of the column, the middle can be below the last row.
    const isBelowLastRow = centeredIndex < 0;
    const centeredOption = isBelowLastRow ? this.options().at(-1) : this.options()[centeredIndex];
    this.value.set(centeredOption?.value);
  }

  protected selectTappedRow({ target }: Event) {
    const index = [...this.rows().nativeElement.children].findIndex((row) => row.contains(target as Element));
    if (index >= 0) this.selectRow(index);
  }

  private selectRow(index: number) {
    this.value.set(this.options()[index].value);
    this.scrollToRow(index);
  }

  private scrollToRow(index: number) {
    const rows = this.rows().nativeElement;
    const row = rows.children[index] as HTMLElement | undefined;
    if (row) rows.scrollTop = row.offsetTop + (row.offsetHeight - rows.clientHeight) / 2;
  }

  /** Selects an option with the arrow keys, or when the user types its label. Ignores all other keys, such as Tab. */
  protected onKeydown(event: KeyboardEvent) {
    const newIndex = this.getIndexAfterKey(event);
    const selectsOption = newIndex >= 0 && newIndex < this.options().length;
    if (!selectsOption) return;
    event.preventDefault();
    this.selectRow(newIndex);
  }

  /** Returns the index of the option that a key selects, or -1. */
  private getIndexAfterKey({ key, ctrlKey, metaKey }: KeyboardEvent): number {
    if (key === 'ArrowDown') return this.selectedIndex() + 1;
    if (key === 'ArrowUp') return this.selectedIndex() - 1;
    const isTyping = /^[\p{L}\p{N}]$/u.test(key) && !ctrlKey && !metaKey;
    return isTyping ? this.typeCharacter(key) : -1;
  }

  /** Adds a character to the typed text, or starts a new text if no option matches. Returns the index of the option. */
  private typeCharacter(character: string): number {
    const continuedText = this.typedText + character;
    const hasMatch = this.findOptionByText(continuedText) >= 0;
    this.typedText = hasMatch ? continuedText : character;
    return this.findOptionByText(this.typedText);
  }

  /** Returns the index of the option with this label, or of the first label that starts with the text, or -1. */
  private findOptionByText(text: string): number {
    const searchText = toSearchText(text);
    const labels = this.options().map(({ label }) => toSearchText(String(label)));
    // "5" selects the minute "05", not "50".
    const exactMatch = labels.findIndex((label) => label === searchText || label === `0${searchText}`);
    const hasExactMatch = exactMatch >= 0;
    return hasExactMatch ? exactMatch : labels.findIndex((label) => label.startsWith(searchText));
  }
}

/** Converts a text for comparison: lower case, without accents, with English digits. */
const toSearchText = (text: string) => getSearchWords(text).join(' ');
