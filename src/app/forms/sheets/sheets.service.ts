import { ApplicationRef, inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { toUaeNoon } from '../../api/core/uae-time';
import { OptionItem } from '../../api/shared';
import { DialogService } from '../../common/dialog/dialog.service';
import { HijriDate } from '../../common/hijri';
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

type Sheets = typeof import('./sheets');

/** Loads the sheet components on demand, because they are as large as all form fields together. */
const loadSheets = (): Promise<Sheets> => import('./sheets').catch(retryFailedImport);

/**
 * Loads the sheet components again after a network error. Uses a new URL, because Firefox never repeats a failed import
 * of the same URL.
 */
function retryFailedImport(error: Error): Promise<Sheets> {
  const chunkUrl = error.message.split('module: ')[1];
  return import(`${chunkUrl}?${Date.now()}`);
}

/**
 * Opens sheets and modals in which the user selects a value. The result is undefined if the user cancels, and null if
 * they clear the value.
 */
@Injectable({ providedIn: 'root' })
export class SheetsService {
  private readonly app = inject(ApplicationRef);
  private readonly router = inject(Router);
  private readonly modals = inject(ModalService);
  private readonly dialogs = inject(DialogService);

  constructor() {
    // Preloads the sheet components as soon as a page has a field that needs them, so that the first sheet opens
    // without delay.
    loadSheets().catch(() => undefined);
  }

  openOptionSheet(title: string, options: OptionItem[], selectedValue?: OptionItem['value'], clearable = false) {
    const selectedOption = options.find(({ value }) => String(value) === String(selectedValue)) ?? options[0];
    const props = { title, options, value: selectedOption?.value, clearable };
    return this.openSheet<OptionItem['value'] | null>('OptionSheetComponent', props, SHEET_OPTIONS);
  }

  /** Opens a modal with a list of options. If the user types while the modal opens, it receives the keys afterwards. */
  openSelectModal(options: SelectModalOptions) {
    queueKeys(() => this.app.tick());
    return this.openSheet<OptionItem[]>('SelectModalComponent', { ...options });
  }

  /** Lets the user select a date, a month or a time in a sheet modal. The time of a selected date is noon. */
  async openDateSheet(options: DateSheetOptions) {
    const { value = new Date(), presentation = 'date', ...otherOptions } = options;
    const props = { value, presentation, ...otherOptions };
    const selectedDate = await this.openSheet<Date | null>('DateSheetComponent', props, SHEET_OPTIONS);
    if (!selectedDate) return selectedDate;
    selectedDate.setSeconds(0, 0);
    return presentation === 'time' ? selectedDate : toUaeNoon(selectedDate);
  }

  openHijriSheet(options: HijriSheetOptions) {
    return this.openSheet<HijriDate | null>('HijriSheetComponent', { ...options }, SHEET_OPTIONS);
  }

  /** Loads a sheet component and opens it. Shows an error if the component cannot be loaded. */
  private async openSheet<T>(
    componentName: keyof Sheets,
    props: SheetInputs,
    modalOptions?: typeof SHEET_OPTIONS,
  ): Promise<T | undefined> {
    const components = await this.ignoreAfterNavigation(loadSheets().catch(() => undefined));
    const component = components?.[componentName];
    if (!component) {
      this.dialogs.showError('generic-error.text');
      return undefined;
    }
    const result = await this.modals.open<T>(component, props.title, { componentProps: props, ...modalOptions });
    return result.data;
  }

  /**
   * Returns a promise that never resolves if the user navigates to another page in the meantime. No sheet can then open
   * on the wrong page.
   */
  async ignoreAfterNavigation<T>(promise: Promise<T>): Promise<T> {
    const { url } = this.router;
    const result = await promise;
    const isSamePage = this.router.url === url;
    return isSamePage ? result : new Promise(() => undefined);
  }
}
