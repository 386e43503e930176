import { DestroyRef, Directive, inject, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { cleanText } from '../../common/input-normalization';
import { hasValue } from '../option-lists.service';
import { ParseResult } from '../dates';
import { FieldProps } from '../form-definition';
import { FieldValueFormatter } from '../field-value-formatter.service';
import { SheetsService } from '../sheets/sheets.service';

/** Base class of the fields whose value the user selects in a sheet modal or enters in an input. */
@Directive()
export abstract class SheetField extends FieldType<FieldTypeConfig<FieldProps>> {
  protected readonly sheets = inject(SheetsService);
  private readonly formatter = inject(FieldValueFormatter);

  /** The field value as text in the current language. */
  protected get formattedValue() {
    return this.formatter.format(this.field, this.formControl.value);
  }

  /** Whether the user can clear the value. */
  protected get canClearValue() {
    const { required, requiredInRow } = this.props;
    const isOptional = !required || !!requiredInRow;
    return isOptional && hasValue(this.formControl.value);
  }

  protected setFieldValue(value: unknown) {
    this.formControl.setValue(value);
    this.props['onChange']?.({ value });
  }
}

/**
 * Base class of the date and time fields. A typed text that is no valid date stays in the input, with an error below.
 */
@Directive()
export abstract class DateTimeField extends SheetField implements OnInit {
  private readonly destroyRef = inject(DestroyRef);

  /** Parses a typed date or time. */
  protected abstract parseTypedText(text: string): ParseResult<unknown>;

  protected override get formattedValue() {
    const { value } = this.formControl;
    const isRejectedText = value && value === this.props.rejectedInput?.text;
    return isRejectedText ? value : super.formattedValue;
  }

  ngOnInit() {
    this.form.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.revalidateRejectedText());
  }

  /** Validates a rejected text again, because the minimum and maximum date can depend on other fields. */
  private revalidateRejectedText() {
    const rejectedText = this.props.rejectedInput?.text;
    const isStillInField = rejectedText !== undefined && rejectedText === this.formControl.value;
    if (isStillInField) this.setValueFromTypedText(rejectedText);
  }

  /**
   * Parses the typed text and sets the field value. An invalid text becomes the field value itself, so that it stays in
   * the input.
   */
  protected setValueFromTypedText(typedText: string) {
    const text = cleanText(typedText);
    const { value = null, errorKey }: ParseResult<unknown> = text ? this.parseTypedText(text) : {};
    if (errorKey) {
      this.rejectTypedText(text, errorKey);
    } else {
      this.props.rejectedInput = undefined;
      this.setFieldValue(value);
    }
  }

  private rejectTypedText(text: string, errorKey: string) {
    const formerErrorKey = this.props.rejectedInput?.errorKey;
    this.props.rejectedInput = { text, errorKey };
    // Prevents an endless loop, because each call of setValue() starts this validation again.
    const hasChanged = formerErrorKey !== errorKey || this.formControl.value !== text;
    if (hasChanged) this.formControl.setValue(text);
  }
}
