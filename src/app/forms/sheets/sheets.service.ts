import { ApplicationRef, inject, Injectable } from '@angular/core';
import { noonOf } from '../../api/core/clock';
import { OptionItem } from '../../api/shared';
import { DialogService } from '../../common/dialog/dialog.service';
import { HijriDate } from '../../common/hijri';
import { AppLocation } from '../../common/navigation/app-location';
import { ModalService, swipeable } from '../../common/page/modal.service';
import { holdKeys } from './typing';

export interface PickListOptions {
  title: string;
  options: OptionItem[];
  chosen: OptionItem[];
  multiple: boolean;
  search: boolean;
  clear: boolean;
  exclusive?: string;
}

export interface DateSheetOptions {
  title: string;
  wheels?: 'date' | 'month-year' | 'time';
  value?: Date;
  min?: Date;
  max?: Date;
  inTime?: Date;
  clear?: boolean;
}

export interface HijriSheetOptions {
  title: string;
  value?: HijriDate;
  min?: HijriDate;
  max?: HijriDate;
  clear?: boolean;
}

interface Sheet {
  title: string;
  [input: string]: unknown;
}

const SHEET = { cssClass: 'velmo-sheet', ...swipeable };

/**
 * The sheets and the wheels in them weigh as much as all fields together, and most first pages open none. Firefox asks
 * for a file that it could not fetch only under another address; a new start would take the form away.
 */
const sheets = () =>
  import('./sheets').catch(
    (reason: Error): Promise<typeof import('./sheets')> =>
      import(`${reason.message.split('module: ')[1]}?${Date.now()}`),
  );

/**
 * Asks the user to choose from a wheel or a list. Each answer is nothing when he leaves without a choice; with `clear` the
 * one that was made can be taken back, and the answer is null then.
 */
@Injectable({ providedIn: 'root' })
export class SheetsService {
  private readonly app = inject(ApplicationRef);
  private readonly location = inject(AppLocation);
  private readonly modals = inject(ModalService);
  private readonly dialogs = inject(DialogService);

  constructor() {
    // whoever may open a sheet has drawn a field for it: when that is tapped, the sheet is there
    sheets().catch(() => undefined);
  }

  chooseOption(title: string, options: OptionItem[], value?: OptionItem['value'], clear = false) {
    const start = options.find((option) => String(option.value) === String(value)) ?? options[0];
    const props = { title, options, value: start?.value, clear };
    return this.ask<OptionItem['value'] | null>('ChoiceSheetComponent', props, SHEET);
  }

  chooseItems(options: PickListOptions) {
    holdKeys(() => this.app.tick());
    return this.ask<OptionItem[]>('PickListComponent', { ...options });
  }

  /** A time of today, or a day, which is its noon. */
  async chooseDate({ value = new Date(), wheels = 'date', ...options }: DateSheetOptions) {
    const chosen = await this.ask<Date | null>('DateSheetComponent', { value, wheels, ...options }, SHEET);
    chosen?.setSeconds(0, 0);
    return chosen && wheels !== 'time' ? noonOf(chosen) : chosen;
  }

  chooseHijriDate(options: HijriSheetOptions) {
    return this.ask<HijriDate | null>('HijriSheetComponent', { ...options }, SHEET);
  }

  private async ask<T>(
    name: keyof Awaited<ReturnType<typeof sheets>>,
    props: Sheet,
    look?: typeof SHEET,
  ): Promise<T | undefined> {
    const found = await this.whileHere(sheets().catch(() => undefined));
    const component = found?.[name];
    if (!component) {
      this.dialogs.error('generic-error.text');
      return undefined;
    }
    return (await this.modals.open<T>(component, props.title, { componentProps: props, ...look })).data;
  }

  /** Waits for what a sheet needs. Whoever has gone to another page meanwhile waits on: the sheet is not for that one. */
  async whileHere<T>(needed: Promise<T>): Promise<T> {
    const { shown } = this.location;
    const answer = await needed;
    return this.location.shown === shown ? answer : new Promise(() => undefined);
  }
}
