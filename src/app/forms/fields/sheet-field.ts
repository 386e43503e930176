import { DestroyRef, Directive, inject, OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { clean } from '../../common/entries';
import { isMade } from '../choice-lists.service';
import { Meant } from '../dates';
import { FieldProps } from '../definition';
import { FieldWords } from '../field-words.service';
import { SheetsService } from '../sheets/sheets.service';

/** A field whose value is chosen on a sheet, or entered in its box; the box says what it holds. */
@Directive()
export abstract class SheetField extends FieldType<FieldTypeConfig<FieldProps>> {
  protected readonly sheets = inject(SheetsService);
  private readonly words = inject(FieldWords);

  protected get text() {
    return this.words.of(this.field, this.formControl.value);
  }

  /** Whether the choice can be taken back. */
  protected get clear() {
    const { required, starred } = this.props;
    return isMade(this.formControl.value) && (!required || !!starred);
  }

  protected take(value: unknown) {
    this.formControl.setValue(value);
    this.props['onChange']?.({ value });
  }
}

/** A day or a time. What is typed and cannot be taken stays in the box, and the reason stands below it. */
@Directive()
export abstract class MomentField extends SheetField implements OnInit {
  private readonly destroyed = inject(DestroyRef);

  /** What somebody means who types this. */
  protected abstract read(text: string): Meant<unknown>;

  protected override get text() {
    const { value } = this.formControl;
    return value && value === this.props.refused?.text ? value : super.text;
  }

  ngOnInit() {
    // another field may move the bounds of this one
    this.form.valueChanges.pipe(takeUntilDestroyed(this.destroyed)).subscribe(() => {
      const { refused } = this.props;
      if (refused && refused.text === this.formControl.value) this.enter(refused.text);
    });
  }

  protected enter(typed: string) {
    const text = clean(typed);
    const { value = null, reason }: Meant<unknown> = text ? this.read(text) : {};
    const { refused } = this.props;
    this.props.refused = reason ? { text, reason } : undefined;
    if (!reason) this.take(value);
    else if (refused?.reason !== reason || this.formControl.value !== text) this.formControl.setValue(text);
  }
}
