import { Component } from '@angular/core';
import { OptionItem } from '../../api/shared';
import { hasChoices, isMade } from '../choice-lists.service';
import { ChoiceBoxComponent } from './choice-box.component';
import { SheetField } from './sheet-field';

/** One choice or several from a page of them, or one from a list; the model holds the whole items. */
@Component({
  selector: 'app-dropdown-field',
  imports: [ChoiceBoxComponent],
  template: `
    <app-choice-box
      [field]="field"
      [text]="text"
      [clear]="clear"
      (opened)="open()"
      (chose)="choose($event ? [$event] : [])"
    />
  `,
})
export class DropdownFieldComponent extends SheetField {
  private get chosen(): OptionItem[] {
    return [this.formControl.value].flat().filter(isMade);
  }

  protected async open() {
    if (!(await this.sheets.whileHere(hasChoices(this.props)))) return;
    const { label, options, required, multiple, search, triggerDailyEvent } = this.props;
    this.choose(
      await this.sheets.chooseItems({
        title: label!,
        options: options as OptionItem[],
        chosen: this.chosen,
        clear: !required,
        multiple: !!multiple,
        search: !!search,
        exclusive: triggerDailyEvent ? '8' : undefined,
      }),
    );
    this.formControl.markAsTouched();
  }

  /** Who decides for none has decided: the field then holds null, and no longer nothing at all. */
  protected choose(items?: OptionItem[]) {
    if (!items) return;
    if (items.length && valuesOf(items) === valuesOf(this.chosen)) this.props.repeat?.();
    else this.take(this.props['multiple'] ? items : (items[0] ?? null));
  }
}

const valuesOf = (items: OptionItem[]) => items.map(({ value }) => value).join();
