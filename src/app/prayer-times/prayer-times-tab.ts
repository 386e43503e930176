import { computed, Directive, inject, input, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { parseDateTime } from '../api/core/uae-time';
import { PrayerTimeClient } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { DataTab } from '../common/page/data-page';
import { LoadState } from '../common/page/loaded.directive';
import { storage } from '../common/storage';
import { formatDateParts, formatTime } from '../forms/dates';
import { Filter } from '../forms/filter.component';
import { dropdown, FormDefinition, FormField, Model, row } from '../forms/form-definition';
import { getGregorianToday } from './hijri-today';

/** ID of the only country whose prayer times the app shows. */
export const EMIRATES_ID = '1';
/** Storage key for the city that the user has selected last. */
const CITY_KEY = 'prayerTimesCity';

/** Base class of the tabs that show prayer times, with a filter by city and date. */
@Directive()
export abstract class PrayerTimesTab<T> extends DataTab implements Filter {
  protected readonly client = inject(PrayerTimeClient);

  readonly cities = input.required<OptionItem[]>();

  readonly form = signal(new FormGroup({}));
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});
  abstract readonly rows: LoadState<T | null>;

  readonly appliedFilter = signal<Model | undefined>(undefined);
  /** Name of the city whose prayer times are visible. */
  readonly cityName = computed((): string | undefined => this.appliedFilter()?.['city']?.label);

  /** The current date when the user last opened the tab or returned to the app, such as "2025/03/07". */
  readonly today = signal(getGregorianToday());

  /** Returns the date fields of the filter, which are placed below the field for the city. */
  protected abstract createDateFields(): FormField[];
  /** Returns the values of the date fields of the filter that select today. */
  protected abstract getDateFilterForToday(): Model;
  /**
   * Loads the prayer times for a filter into `rows`. The arguments of the loader must not contain the day, so that the
   * prayer times of the month stay visible on the next day, also without a connection.
   */
  protected abstract loadPrayerTimes(filter: Model): Promise<void>;

  protected loadPageData() {
    const latestCity = this.cities().find(({ value }) => String(value) === storage.get(CITY_KEY));
    this.showToday(latestCity ?? this.cities()[0]);
  }

  /** Reloads the prayer times when the user returns to the app. On a new day, selects the new date. */
  protected override refreshPageData() {
    const isNewDay = this.today() !== getGregorianToday();
    if (isNewDay) this.loadPageData();
    else super.refreshPageData();
  }

  resetFilter() {
    this.showToday(this.cities()[0]);
  }

  /** Sets the filter to today's date in the given city and loads the prayer times. */
  private showToday(city: OptionItem) {
    const countryName = this.translate.instant('forms.labels.unitedArabEmirates');
    const country = new OptionItem({ value: EMIRATES_ID, label: countryName });
    this.fields.set(this.createFilterFields(country));
    this.model.set({ country, city, ...this.getDateFilterForToday() });
    // The timetable marks this date.
    this.today.set(getGregorianToday());
    this.searchPrayerTimes();
  }

  /** Creates the fields for place and date. The only country is the Emirates. */
  private createFilterFields(country: OptionItem): FormDefinition {
    const required = { required: true, hideRequiredMarker: true };
    return [
      row([
        dropdown('country', 'forms.labels.country', { ...required, options: [country] }),
        dropdown('city', 'forms.labels.city', { ...required, search: true, options: this.cities() }),
        ...this.createDateFields(),
      ]),
    ];
  }

  /** Loads the prayer times for the values of the filter. */
  searchPrayerTimes(): Promise<void> {
    const filter = { ...this.model() };
    storage.set(CITY_KEY, filter['city'].value);
    this.appliedFilter.set(filter);
    return this.loadPrayerTimes(filter);
  }

  /** Formats a time of day in the current language. */
  formatTime(date: Date | string | undefined): string | undefined {
    const parsedDate = parseDateTime(date);
    return parsedDate && formatTime(parsedDate, this.translate.currentLang());
  }

  /** Formats a date in the current language. `parts` selects the parts to show, such as the weekday. */
  formatDateParts(date: Date | string | undefined, parts: Intl.DateTimeFormatOptions): string | undefined {
    const parsedDate = parseDateTime(date);
    return parsedDate && formatDateParts(parsedDate, this.translate.currentLang(), parts);
  }
}
