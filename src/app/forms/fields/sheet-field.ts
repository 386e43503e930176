import { DestroyRef, Directive, inject, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { cleanText } from '../../common/input-normalization';
import { hasValue } from '../option-lists.service';
import { ParseResult } from '../dates';
import { FieldProps } from '../form-definition';
import { FieldValueFormatter } from '../field-value-formatter.service';
import { SheetsService } from '../sheets/sheets.service';

/** A field whose value is chosen on a sheet, or entered in its box; the box says what it holds. */
@Directive()
export abstract class SheetField extends FieldType<FieldTypeConfig<FieldProps>> {
  protected readonly sheets = inject(SheetsService);
  private readonly formatter = inject(FieldValueFormatter);

  protected get valueText() {
    return this.formatter.format(this.field, this.formControl.value);
  }

  /** Whether the choice can be taken back. */
  protected get clearable() {
    const { required, requiredInRow } = this.props;
    return hasValue(this.formControl.value) && (!required || !!requiredInRow);
  }

  protected setValue(value: unknown) {
    this.formControl.setValue(value);
    this.props['onChange']?.({ value });
  }
}

/** A day or a time. What is typed and cannot be taken stays in the box, and the reason stands below it. */
@Directive()
export abstract class DateTimeField extends SheetField implements OnInit {
  private readonly destroyRef = inject(DestroyRef);

  /** What somebody means who types this. */
  protected abstract parse(text: string): ParseResult<unknown>;

  protected override get valueText() {
    const { value } = this.formControl;
    return value && value === this.props.rejectedInput?.text ? value : super.valueText;
  }

  ngOnInit() {
    // another field may move the bounds of this one
    this.form.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => {
      const { rejectedInput } = this.props;
      if (rejectedInput && rejectedInput.text === this.formControl.value) this.commitText(rejectedInput.text);
    });
  }

  protected commitText(typedText: string) {
    const text = cleanText(typedText);
    const { value = null, errorKey }: ParseResult<unknown> = text ? this.parse(text) : {};
    const { rejectedInput } = this.props;
    this.props.rejectedInput = errorKey ? { text, errorKey } : undefined;
    if (!errorKey) this.setValue(value);
    else if (rejectedInput?.errorKey !== errorKey || this.formControl.value !== text) this.formControl.setValue(text);
  }
}
