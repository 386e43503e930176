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

/** How many choices each key turns a wheel. */
const STEPS: Record<string, number> = {
  ArrowDown: 1,
  ArrowUp: -1,
  PageDown: 5,
  PageUp: -5,
  End: Infinity,
  Home: -Infinity,
};

/** Milliseconds after which a wheel that no hand holds has come to rest. */
const SNAP_DELAY = 150;

/** A wheel of choices. What stands in its middle is chosen, also while it turns. Whoever turns it moves no sheet. */
@Component({
  selector: 'app-wheel',
  host: {
    '(mousedown)': '$event.stopPropagation()',
    '(touchend)': 'isTouched = false; snapBackLater()',
    '(touchcancel)': 'isTouched = false; snapBackLater()',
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
      (click)="onClick($event)"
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
    /* as high as five rows, however large the text is */
    :host::before {
      display: block;
      padding-block: calc(5 * var(--velmo-space-3));
      content: '\\a\\a\\a\\a\\a';
      white-space: pre;
    }
    /* as three where the screen is low */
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
      margin-inline: 3px; /* beside the outline */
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

  protected isTouched = false;
  private snapTimer?: ReturnType<typeof setTimeout>;

  protected readonly selectedIndex = computed(() => {
    const value = this.value();
    return Math.max(
      0,
      this.options().findIndex((option) => option.value === value),
    );
  });

  constructor() {
    const onTouchStart = (event: Event) => {
      event.stopPropagation();
      this.isTouched = true;
    };
    // the wheel turns without waiting for this
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.addEventListener('touchstart', onTouchStart, {
      passive: true,
    });
    const take = () => {
      clearTimeout(this.snapTimer);
      if (this.getCenteredIndex() === this.selectedIndex()) return;
      this.emitOption(this.getCenteredIndex());
      this.snapBackLater();
    };
    // a sheet is drawn before it can be seen, and a wheel that cannot be seen stands nowhere
    const resizeObserver = new ResizeObserver(() => {
      const rows = this.rows().nativeElement;
      rows.onscroll = rows.clientHeight ? take : null;
      this.scrollToSelected();
    });
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.snapTimer);
      resizeObserver.disconnect();
    });
    afterNextRender(() => resizeObserver.observe(this.rows().nativeElement));
    afterRenderEffect(() => {
      this.options();
      this.scrollToSelected();
    });
  }

  private scrollToSelected() {
    this.scrollToOption(this.selectedIndex());
  }

  /** A choice that was not taken, as the 31st of February, makes way for the one that was. */
  protected snapBackLater() {
    clearTimeout(this.snapTimer);
    this.snapTimer = setTimeout(() => this.isTouched || this.scrollToSelected(), SNAP_DELAY);
  }

  /** The choice that stands in the middle; the last one when the wheel is pulled beyond it. */
  private getCenteredIndex() {
    const { children, clientHeight, scrollTop } = this.rows().nativeElement;
    const rows = [...children] as HTMLElement[];
    const index = rows.findIndex((row) => row.offsetTop + row.offsetHeight > scrollTop + clientHeight / 2);
    return index < 0 ? rows.length - 1 : index;
  }

  private emitOption(index: number) {
    this.selected.emit(this.options()[index].value!);
  }

  protected onClick({ target }: Event) {
    const index = [...this.rows().nativeElement.children].findIndex((row) => row.contains(target as Node));
    if (index >= 0) this.selectOption(index);
  }

  private selectOption(index: number) {
    this.scrollToOption(index);
    this.emitOption(index);
  }

  protected onKeydown(event: KeyboardEvent) {
    const steps = STEPS[event.key];
    if (!steps) return;
    event.preventDefault();
    // for the listeners of a phone, up means more
    const isPhone = hasOnScreenKeyboard() && (this.platform.isAndroid() || this.platform.isIOS());
    const isMirrored = isPhone && event.key.startsWith('Arrow');
    const index = this.getCenteredIndex() + (isMirrored ? -steps : steps);
    this.selectOption(Math.min(Math.max(index, 0), this.options().length - 1));
  }

  /** Turns the wheel to a choice, unless a hand is just doing so. */
  private scrollToOption(index: number) {
    const rows = this.rows().nativeElement;
    const row = rows.children[index] as HTMLElement | undefined;
    if (row && this.getCenteredIndex() !== index)
      rows.scrollTop = row.offsetTop + (row.offsetHeight - rows.clientHeight) / 2;
  }
}
