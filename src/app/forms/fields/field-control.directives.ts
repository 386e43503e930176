import {
  AfterContentChecked,
  ChangeDetectorRef,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  input,
  OnInit,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FieldType, FormlyFieldConfig } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';

/** Whether the user cannot edit the field. */
export const isReadonly = ({ props }: FormlyFieldConfig) => !!(props?.disabled || props?.readonly);

const getDisabledSuffix = (field: FormlyFieldConfig) => (field.props?.disabled ? ' disabled' : '');

const isErrorVisible = (field: FormlyFieldConfig) =>
  !!field.options?.showError?.({ field, options: field.options, formControl: field.formControl } as FieldType);

/**
 * Whether the field must be filled in before the user can submit the form, or can add the row that the field belongs
 * to.
 */
export const isRequired = ({ props }: FormlyFieldConfig) => !!(props?.required || props?.['requiredInRow']);

/**
 * Returns the asterisk for the label of a required field. A non-breaking space keeps it on the line of the last word.
 */
export function getRequiredMarker(field: FormlyFieldConfig): string {
  if (isReadonly(field)) return '';
  const { requiredInRow, required, hideRequiredMarker } = field.props ?? {};
  const showsMarker = requiredInRow || (required && !hideRequiredMarker);
  return showsMarker ? '\u00a0*' : '';
}

/** Returns the ID of the visible validation error of a field, or null. */
export const getErrorId = (field: FormlyFieldConfig) => (isErrorVisible(field) ? `${field.id}-error` : null);

/** Whether a field has no value. An object without any filled property is empty, too, such as a place. */
export function isEmpty({ formControl }: FormlyFieldConfig): boolean {
  const value: unknown = formControl?.value ?? '';
  const isObject = typeof value === 'object' && !(value instanceof Date);
  if (isObject) return Object.values(value!).every((property) => !property);
  return value === '' || value === false;
}

/**
 * Returns the ID of the text that describes a field with a button to screen readers: its validation error, or the hint
 * that the field is required.
 */
export const getDescriptionId = (field: FormlyFieldConfig) =>
  getErrorId(field) ?? (isRequired(field) && isEmpty(field) ? `${field.id}-needed` : null);

/**
 * Sets the accessible name, the error description and the attributes of an input in a form field. Autofill is off by
 * default, because the browser would suggest the data of one user to the next.
 */
@Directive({
  selector: '[appFieldInput]',
  host: {
    autocomplete: 'off',
    '[id]': 'field().id',
    '[attr.placeholder]': 'placeholder() || field().props?.placeholder || null',
    '[attr.required]': 'isFieldRequired || null',
    '[attr.readonly]': 'field().props?.readonly || null',
    '[attr.tabindex]': 'isReadonly(field()) ? -1 : null',
    '[attr.aria-label]': 'ariaLabel',
    '[attr.aria-description]': 'translate.instant(description())',
    '[attr.aria-invalid]': '!!errorId',
    '[attr.aria-describedby]': "[errorId, describedBy()].join(' ').trim() || null",
  },
})
export class FieldInputDirective implements OnInit, AfterContentChecked {
  private readonly element: HTMLInputElement | HTMLTextAreaElement = inject(ElementRef).nativeElement;
  private readonly changeDetector = inject(ChangeDetectorRef);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly translate = inject(TranslateService);
  protected readonly isReadonly = isReadonly;

  readonly field = input.required<FormlyFieldConfig>({ alias: 'appFieldInput' });
  readonly placeholder = input<string>();
  readonly description = input('forms.labels.input');
  /** ID of another element that describes the input, for `aria-describedby`. */
  readonly describedBy = input<string>();
  /**
   * Text of a read-only field. The container displays it instead of the input, because an input cannot wrap long text.
   */
  readonly readonlyText = signal('');
  /** Text of an editable textarea. The container grows with this text. Null for all other fields. */
  readonly editableText = signal<string | null>(null);

  ngOnInit() {
    const { props, formControl } = this.field();
    // For example, the `autocomplete` attribute.
    const attributes = Object.entries(props?.attributes ?? {});
    for (const [name, value] of attributes) this.element.setAttribute(name, String(value));
    const value$ = formControl?.valueChanges.pipe(takeUntilDestroyed(this.destroyRef));
    // Otherwise, Angular does not update the field when the page changes its value.
    value$?.subscribe(() => this.changeDetector.markForCheck());
  }

  /** Passes the text to the container of the input. Runs after each change, because the field config has no signals. */
  ngAfterContentChecked() {
    const { localName, value } = this.element;
    const isFieldReadonly = isReadonly(this.field());
    this.readonlyText.set(isFieldReadonly ? value : '');
    this.editableText.set(localName === 'textarea' && !isFieldReadonly ? value : null);
  }

  protected get ariaLabel() {
    return this.field().props?.label + getDisabledSuffix(this.field());
  }

  protected get isFieldRequired() {
    return isRequired(this.field());
  }

  protected get errorId() {
    return getErrorId(this.field());
  }
}

/**
 * Connects a button with its form field. The button opens a sheet or modal, and its accessible name contains the
 * selected value.
 */
@Directive({
  selector: 'button[appFieldButton]',
  host: {
    type: 'button',
    class: 'velmo-box',
    'aria-haspopup': 'dialog',
    '[id]': 'field().id',
    '[disabled]': 'field().props?.disabled',
    '[attr.aria-label]': 'ariaLabel',
    '[attr.aria-describedby]': 'descriptionId',
  },
})
export class FieldButtonDirective {
  readonly field = input.required<FormlyFieldConfig>({ alias: 'appFieldButton' });
  readonly valueText = input<string>();

  protected get ariaLabel() {
    const { label, placeholder } = this.field().props ?? {};
    // The set removes the placeholder if it is the same text as the label.
    const texts = new Set([label, this.valueText() || placeholder]);
    return [...texts].filter(Boolean).join(' ') + getDisabledSuffix(this.field());
  }

  protected get descriptionId() {
    return getDescriptionId(this.field());
  }
}
