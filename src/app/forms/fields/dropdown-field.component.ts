import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { OptionItem } from '../../api/shared';
import { hasChoices, isMade } from '../choice-lists.service';
import { FieldWords } from '../field-words.service';
import { SheetsService } from '../sheets/sheets.service';
import { FieldButtonDirective } from './field-control.directives';

/** One choice or several from a page of them; the model holds the whole items. */
@Component({
  selector: 'app-dropdown-field',
  imports: [FieldButtonDirective, IonIcon],
  template: `
    <button [appFieldButton]="field" [choice]="labels" (click)="open()">
      <span [class.velmo-placeholder]="!labels">{{ labels || props.placeholder }}</span>
      <ion-icon name="chevron-down" aria-hidden="true" />
    </button>
  `,
})
export class DropdownFieldComponent extends FieldType<FieldTypeConfig> {
  private readonly sheets = inject(SheetsService);
  private readonly words = inject(FieldWords);

  constructor() {
    super();
    addIcons({ chevronDown });
  }

  protected get labels() {
    return this.words.of(this.field, this.formControl.value);
  }

  private get chosen(): OptionItem[] {
    return [this.formControl.value].flat().filter(isMade);
  }

  protected async open() {
    if (!(await this.sheets.whileHere(hasChoices(this.props)))) return;
    const { label, options, required, multiple, search, triggerDailyEvent, onChange } = this.props;
    const items = await this.sheets.chooseItems({
      title: label!,
      options: options as OptionItem[],
      chosen: this.chosen,
      clear: !required,
      multiple: !!multiple,
      search: !!search,
      exclusive: triggerDailyEvent ? '8' : undefined,
    });
    // an emptied field holds nothing, which is less than the empty list that it begins with
    if (items && (!items.length || valuesOf(items) !== valuesOf(this.chosen))) {
      const value = multiple ? items : (items[0] ?? null);
      this.formControl.setValue(value);
      onChange?.({ value });
    }
    this.formControl.markAsTouched();
  }
}

const valuesOf = (items: OptionItem[]) => items.map(({ value }) => value).join();
