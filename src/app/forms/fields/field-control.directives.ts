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

/** Nobody can change the field: it is a line to be read. */
export const isReadonly = ({ props }: FormlyFieldConfig) => !!(props?.disabled || props?.readonly);

const getDisabledSuffix = (field: FormlyFieldConfig) => (field.props?.disabled ? ' disabled' : '');

const isErrorVisible = (field: FormlyFieldConfig) =>
  !!field.options?.showError?.({ field, options: field.options, formControl: field.formControl } as FieldType);

/** The form can be sent without a starred field, but the row for which it stands cannot be added. */
export const isRequired = ({ props }: FormlyFieldConfig) => !!(props?.required || props?.['requiredInRow']);

/** Tells that a field has to be filled in; it stays on the line of the caption's last word. */
export const getRequiredMarker = (field: FormlyFieldConfig) => {
  const { requiredInRow, required, hideRequiredMarker } = field.props ?? {};
  return !isReadonly(field) && (requiredInRow || (required && !hideRequiredMarker)) ? '\u00a0*' : '';
};

export const getErrorId = (field: FormlyFieldConfig) => (isErrorVisible(field) ? `${field.id}-error` : null);

/** Nothing has been filled in, chosen or ticked. A place without an address and co-ordinates is nothing either. */
export const isEmpty = ({ formControl }: FormlyFieldConfig) => {
  const value: unknown = formControl?.value;
  if (String(value) === '[object Object]') return !Object.values(value as object).some(Boolean);
  return value === false || !String(value ?? '');
};

/** What describes a button, which cannot be required or invalid by itself: its error, or that it still needs a choice. */
export const getDescriptionId = (field: FormlyFieldConfig) =>
  getErrorId(field) ?? (isRequired(field) && isEmpty(field) ? `${field.id}-needed` : null);

/**
 * What every input of the forms has: its name, its error, and what the definition says of it. A browser may fill in only
 * fields whose purpose the definition names, such as "tel"; what was typed into the others it would offer to the next
 * person.
 */
@Directive({
  selector: '[appFieldInput]',
  host: {
    autocomplete: 'off',
    '[id]': 'field().id',
    '[attr.placeholder]': 'placeholder() || field().props?.placeholder || null',
    '[attr.required]': 'required || null',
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
  /** The id of what else is told of the field. */
  readonly describedBy = input<string>();
  /** What stands in a field that can only be read. */
  readonly readonlyText = signal('');
  /** What stands in one that grows with its text. */
  readonly editableText = signal<string | null>(null);

  ngOnInit() {
    const attributes = Object.entries(this.field().props?.attributes ?? {});
    for (const [name, value] of attributes) this.element.setAttribute(name, String(value));
    const values = this.field().formControl?.valueChanges.pipe(takeUntilDestroyed(this.destroyRef));
    values?.subscribe(() => this.changeDetector.markForCheck());
  }

  ngAfterContentChecked() {
    const { localName, value } = this.element;
    const isFieldReadonly = isReadonly(this.field());
    this.readonlyText.set(isFieldReadonly ? value : '');
    this.editableText.set(localName === 'textarea' && !isFieldReadonly ? value : null);
  }

  protected get ariaLabel() {
    return this.field().props?.label + getDisabledSuffix(this.field());
  }

  protected get required() {
    return isRequired(this.field());
  }

  protected get errorId() {
    return getErrorId(this.field());
  }
}

/** A box that opens a wheel or a list; its name tells the choice too. */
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
    // the caption of an empty box may stand inside it
    const texts = new Set([label, this.valueText() || placeholder]);
    return [...texts].filter(Boolean).join(' ') + getDisabledSuffix(this.field());
  }

  protected get descriptionId() {
    return getDescriptionId(this.field());
  }
}
