import { Component } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown } from 'ionicons/icons';
import { OptionItem } from '../../api/shared';
import { hasChoices, isMade } from '../choice-lists.service';
import { FieldButtonDirective } from './field-control.directives';
import { SheetField } from './sheet-field';

/** One choice or several from a page of them; the model holds the whole items. */
@Component({
  selector: 'app-dropdown-field',
  imports: [FieldButtonDirective, IonIcon],
  template: `
    <button [appFieldButton]="field" [choice]="text" (click)="open()">
      <span [class.velmo-placeholder]="!text">{{ text || props.placeholder }}</span>
      <ion-icon name="chevron-down" aria-hidden="true" />
    </button>
  `,
})
export class DropdownFieldComponent extends SheetField {
  constructor() {
    super();
    addIcons({ chevronDown });
  }

  private get chosen(): OptionItem[] {
    return [this.formControl.value].flat().filter(isMade);
  }

  protected async open() {
    if (!(await this.sheets.whileHere(hasChoices(this.props)))) return;
    const { label, options, required, multiple, search, triggerDailyEvent, onChange, repeat } = this.props;
    const items = await this.sheets.chooseItems({
      title: label!,
      options: options as OptionItem[],
      chosen: this.chosen,
      clear: !required,
      multiple: !!multiple,
      search: !!search,
      exclusive: triggerDailyEvent ? '8' : undefined,
    });
    // who decides for none has decided: the field then holds null, and no longer nothing at all
    if (items && (!items.length || valuesOf(items) !== valuesOf(this.chosen))) {
      const value = multiple ? items : (items[0] ?? null);
      this.formControl.setValue(value);
      onChange?.({ value });
    } else if (items) repeat?.();
    this.formControl.markAsTouched();
  }
}

const valuesOf = (items: OptionItem[]) => items.map(({ value }) => value).join();
