import { ApplicationRef, inject, Injectable } from '@angular/core';
import { toUaeNoon } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { DialogService } from '../../common/dialog/dialog.service';
import { HijriDate } from '../../common/hijri';
import { AppLocationStrategy } from '../../common/navigation/app-location-strategy';
import { ModalService, swipeToClose } from '../../common/page/modal.service';
import { queueKeys } from './type-ahead';

export interface SelectModalOptions {
  title: string;
  options: OptionItem[];
  selected: OptionItem[];
  multiple: boolean;
  search: boolean;
  clearable: boolean;
  exclusive?: string;
}

export interface DateSheetOptions {
  title: string;
  presentation?: 'date' | 'month-year' | 'time';
  value?: Date;
  min?: Date;
  max?: Date;
  storedDate?: Date;
  clearable?: boolean;
}

export interface HijriSheetOptions {
  title: string;
  value?: HijriDate;
  min?: HijriDate;
  max?: HijriDate;
  clearable?: boolean;
}

interface SheetInputs {
  title: string;
  [input: string]: unknown;
}

const SHEET_OPTIONS = { cssClass: 'velmo-sheet', ...swipeToClose };

/**
 * The sheets and the wheels in them weigh as much as all fields together, and most first pages open none. Firefox asks
 * for a file that it could not fetch only under another address; a new start would take the form away.
 */
const loadSheets = () =>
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
  private readonly location = inject(AppLocationStrategy);
  private readonly modals = inject(ModalService);
  private readonly dialogs = inject(DialogService);

  constructor() {
    // whoever may open a sheet has drawn a field for it: when that is tapped, the sheet is there
    loadSheets().catch(() => undefined);
  }

  openOptionSheet(title: string, options: OptionItem[], value?: OptionItem['value'], clearable = false) {
    const initialOption = options.find((option) => String(option.value) === String(value)) ?? options[0];
    const props = { title, options, value: initialOption?.value, clearable };
    return this.openSheet<OptionItem['value'] | null>('OptionSheetComponent', props, SHEET_OPTIONS);
  }

  openSelectModal(options: SelectModalOptions) {
    queueKeys(() => this.app.tick());
    return this.openSheet<OptionItem[]>('SelectModalComponent', { ...options });
  }

  /** A time of today, or a day, which is its noon. */
  async openDateSheet({ value = new Date(), presentation = 'date', ...options }: DateSheetOptions) {
    const selectedDate = await this.openSheet<Date | null>(
      'DateSheetComponent',
      { value, presentation, ...options },
      SHEET_OPTIONS,
    );
    selectedDate?.setSeconds(0, 0);
    return selectedDate && presentation !== 'time' ? toUaeNoon(selectedDate) : selectedDate;
  }

  openHijriSheet(options: HijriSheetOptions) {
    return this.openSheet<HijriDate | null>('HijriSheetComponent', { ...options }, SHEET_OPTIONS);
  }

  private async openSheet<T>(
    name: keyof Awaited<ReturnType<typeof loadSheets>>,
    props: SheetInputs,
    modalOptions?: typeof SHEET_OPTIONS,
  ): Promise<T | undefined> {
    const components = await this.ignoreAfterNavigation(loadSheets().catch(() => undefined));
    const component = components?.[name];
    if (!component) {
      this.dialogs.showError('generic-error.text');
      return undefined;
    }
    return (await this.modals.open<T>(component, props.title, { componentProps: props, ...modalOptions })).data;
  }

  /** Waits for what a sheet needs. Whoever has gone to another page meanwhile waits on: the sheet is not for that one. */
  async ignoreAfterNavigation<T>(promise: Promise<T>): Promise<T> {
    const { visibleEntry } = this.location;
    const result = await promise;
    return this.location.visibleEntry === visibleEntry ? result : new Promise(() => undefined);
  }
}
