import {
  afterNextRender,
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { hasOnScreenKeyboard } from '../../device/keyboard.service';
import { PlatformService } from '../../device/platform.service';

type Value = string | number;

interface Option {
  value?: Value;
  label?: Value;
}

/** How many options each key moves the selection down. Negative numbers move it up. */
const STEPS: Record<string, number> = {
  ArrowDown: 1,
  ArrowUp: -1,
  PageDown: 5,
  PageUp: -5,
  End: Infinity,
  Home: -Infinity,
};

/** Milliseconds without a scroll event after which the column has stopped scrolling. */
const SNAP_DELAY = 150;

/** A scrollable column of options, as in a date picker. The option in the middle is selected. */
@Component({
  selector: 'app-wheel',
  host: {
    '(mousedown)': '$event.stopPropagation()',
    '(touchend)': 'scrollToSelectedOptionAfterTouch()',
    '(touchcancel)': 'scrollToSelectedOptionAfterTouch()',
  },
  template: `
    <div
      #rows
      role="slider"
      tabindex="0"
      aria-orientation="vertical"
      aria-valuemin="0"
      [attr.aria-label]="label()"
      [attr.aria-valuemax]="options().length - 1"
      [attr.aria-valuenow]="selectedIndex()"
      [attr.aria-valuetext]="options()[selectedIndex()]?.label"
      (click)="onOptionClick($event)"
      (keydown)="onKeydown($event)"
    >
      @for (option of options(); track option.value) {
        <div [class.is-chosen]="$index === selectedIndex()">{{ option.label }}</div>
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
  readonly value = input.required<Value | undefined>();
  readonly selected = output<Value>();

  private readonly rows = viewChild.required<ElementRef<HTMLElement>>('rows');
  private readonly platform = inject(PlatformService);

  private isTouched = false;
  private snapTimer?: ReturnType<typeof setTimeout>;

  protected readonly selectedIndex = computed(() => {
    const value = this.value();
    const index = this.options().findIndex((option) => option.value === value);
    return Math.max(0, index);
  });

  constructor() {
    const element: HTMLElement = inject(ElementRef).nativeElement;
    const onTouchStart = (event: Event) => {
      // A swipe in the column must not drag the sheet modal.
      event.stopPropagation();
      this.isTouched = true;
    };
    // A passive listener does not delay scrolling. Listeners in the `host` metadata of Angular cannot be passive.
    element.addEventListener('touchstart', onTouchStart, { passive: true });

    const resizeObserver = new ResizeObserver(() => this.scrollToSelectedOptionOnResize());
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.snapTimer);
      resizeObserver.disconnect();
    });
    afterNextRender(() => resizeObserver.observe(this.rows().nativeElement));
    afterRenderEffect(() => {
      // Reads the signal so that the effect runs again when the options change.
      this.options();
      this.scrollToSelectedOption();
    });
  }

  /**
   * Scrolls to the selected option when the column becomes visible, because an invisible element has no scroll
   * position.
   */
  private scrollToSelectedOptionOnResize() {
    const rows = this.rows().nativeElement;
    const isVisible = rows.clientHeight > 0;
    rows.onscroll = isVisible ? () => this.selectCenteredOption() : null;
    this.scrollToSelectedOption();
  }

  private selectCenteredOption() {
    clearTimeout(this.snapTimer);
    const centeredIndex = this.getIndexOfCenteredOption();
    if (centeredIndex === this.selectedIndex()) return;
    this.emitOptionAtIndex(centeredIndex);
    this.scrollToSelectedOptionAfterDelay();
  }

  protected scrollToSelectedOptionAfterTouch() {
    this.isTouched = false;
    this.scrollToSelectedOptionAfterDelay();
  }

  private scrollToSelectedOption() {
    this.scrollToOptionAtIndex(this.selectedIndex());
  }

  /**
   * After a short delay, scrolls back to the selected option if the sheet has rejected the new one, such as 31 February.
   */
  private scrollToSelectedOptionAfterDelay() {
    clearTimeout(this.snapTimer);
    this.snapTimer = setTimeout(() => {
      if (!this.isTouched) this.scrollToSelectedOption();
    }, SNAP_DELAY);
  }

  /**
   * Returns the index of the option in the middle of the column, or of the last option if the user scrolls beyond it.
   */
  private getIndexOfCenteredOption(): number {
    const { children, clientHeight, scrollTop } = this.rows().nativeElement;
    const rows = [...children] as HTMLElement[];
    const middle = scrollTop + clientHeight / 2;
    const centeredIndex = rows.findIndex((row) => row.offsetTop + row.offsetHeight > middle);
    const isBeyondLastRow = centeredIndex < 0;
    return isBeyondLastRow ? rows.length - 1 : centeredIndex;
  }

  private emitOptionAtIndex(index: number) {
    this.selected.emit(this.options()[index].value!);
  }

  protected onOptionClick({ target }: Event) {
    const index = [...this.rows().nativeElement.children].findIndex((row) => row.contains(target as Node));
    if (index >= 0) this.selectOptionAtIndex(index);
  }

  private selectOptionAtIndex(index: number) {
    this.scrollToOptionAtIndex(index);
    this.emitOptionAtIndex(index);
  }

  protected onKeydown(event: KeyboardEvent) {
    const steps = STEPS[event.key];
    if (!steps) return;
    event.preventDefault();
    const newIndex = this.getIndexOfCenteredOption() + (this.isKeyFromScreenReader(event) ? -steps : steps);
    const lastIndex = this.options().length - 1;
    this.selectOptionAtIndex(Math.max(0, Math.min(newIndex, lastIndex)));
  }

  /**
   * Whether a key event comes from a screen reader on a phone. Screen readers send ArrowUp to select the next option,
   * but keyboards send ArrowDown.
   */
  private isKeyFromScreenReader({ key }: KeyboardEvent): boolean {
    const isPhone = this.platform.isAndroid() || this.platform.isIOS();
    return isPhone && hasOnScreenKeyboard() && key.startsWith('Arrow');
  }

  /** Scrolls an option to the middle of the column, unless it is already there. */
  private scrollToOptionAtIndex(index: number) {
    const rows = this.rows().nativeElement;
    const row = rows.children[index] as HTMLElement | undefined;
    if (!row || this.getIndexOfCenteredOption() === index) return;
    rows.scrollTop = row.offsetTop + (row.offsetHeight - rows.clientHeight) / 2;
  }
}
