import { inject, Injectable, Type } from '@angular/core';
import { ModalController } from '@ionic/angular';
import { OptionItem } from '../../api/shared';
import { HijriDate } from '../../shell/hijri';
import { ChoiceSheetComponent } from './choice-sheet.component';
import { DateSheetComponent } from './date-sheet.component';
import { HijriSheetComponent } from './hijri-sheet.component';
import { PickListComponent } from './pick-list.component';

export interface PickListOptions {
  title: string;
  options: OptionItem[];
  chosen: OptionItem[];
  multiple: boolean;
  search: boolean;
  clear: boolean;
  exclusive?: string;
}

export interface DateOptions {
  title: string;
  wheels?: 'date' | 'month-year' | 'time';
  value?: Date;
  min?: Date;
  max?: Date;
}

export interface HijriDateOptions {
  title: string;
  value?: HijriDate;
  min?: HijriDate;
  max?: HijriDate;
}

interface Sheet {
  title: string;
  [input: string]: unknown;
}

/** Asks the user to choose from a wheel or a list. Each answer is nothing when he leaves without a choice. */
@Injectable({ providedIn: 'root' })
export class SheetsService {
  private readonly modals = inject(ModalController);

  chooseOption(title: string, options: OptionItem[], value?: OptionItem['value']) {
    const start = options.find((option) => String(option.value) === String(value)) ?? options[0];
    return this.ask<OptionItem['value']>(ChoiceSheetComponent, { title, options, value: start?.value }, 'velmo-sheet');
  }

  chooseItems(options: PickListOptions) {
    return this.ask<OptionItem[]>(PickListComponent, { ...options });
  }

  async chooseDate({ title, wheels = 'date', value, min, max }: DateOptions): Promise<Date | undefined> {
    const start = new Date(Math.min(Math.max(+(value ?? Date.now()), +(min ?? -Infinity)), +(max ?? Infinity)));
    const chosen = await this.ask<string>(
      DateSheetComponent,
      { title, presentation: wheels, value: local(start), min: min && local(min), max: max && local(max) },
      'velmo-sheet',
    );
    return chosen ? new Date(chosen) : undefined;
  }

  chooseHijriDate(options: HijriDateOptions) {
    return this.ask<HijriDate>(HijriSheetComponent, { ...options }, 'velmo-sheet');
  }

  private async ask<T>(component: Type<unknown>, props: Sheet, cssClass?: string): Promise<T | undefined> {
    const modal = await this.modals.create({
      component,
      componentProps: props,
      cssClass,
      htmlAttributes: { 'aria-label': props.title },
    });
    await modal.present();
    return (await modal.onWillDismiss<T>()).data;
  }
}

/** ISO 8601 text in local time without its zone, which is what the wheels read and write. */
const local = (date: Date) => new Date(+date - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 19);
