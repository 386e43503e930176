import { Directive, inject } from '@angular/core';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { FieldWords } from '../field-words.service';
import { SheetsService } from '../sheets/sheets.service';

/** A field whose value is chosen on a sheet; its box says which. */
@Directive()
export abstract class SheetField extends FieldType<FieldTypeConfig> {
  protected readonly sheets = inject(SheetsService);
  private readonly words = inject(FieldWords);

  protected get text() {
    return this.words.of(this.field, this.formControl.value);
  }
}
