import { computed, Directive, inject, input, OnChanges, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { parseDateTime } from '../api/core/uae-time';
import { PrayerTimeClient } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { DataLoader, DataPage } from '../common/page/data-page';
import { storage } from '../common/storage';
import { getOptionValue, hasValue, withCurrentLabels } from '../forms/option-lists.service';
import { formatDateParts, formatTime } from '../forms/dates';
import { dropdown, FormDefinition, FormField, Model, row } from '../forms/form-definition';
import { Filter } from '../forms/filter.component';

const CITY_KEY = 'prayerTimesCity';

/** Base class of the tabs that show the prayer times of the selected city. */
@Directive()
export abstract class PrayerTimesTab<T> extends DataPage implements Filter, OnChanges {
  protected readonly client = inject(PrayerTimeClient);

  readonly cities = input.required<OptionItem[]>();

  readonly form = signal(new FormGroup({}));
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});
  abstract readonly rows: DataLoader<T | null, [city: string, filter: Model]>;

  /** Name of the city whose prayer times are visible. */
  readonly cityName = computed(() => withCurrentLabels(this.rows.valueArgs()?.[1]['city'], this.cities())?.label);

  private country!: OptionItem;

  /** Returns the date fields of the filter, which are placed below the field for the city. */
  protected abstract createDateFilterFields(): FormField[];
  protected abstract getFilterForToday(): Model;

  ngOnChanges() {
    this.loadPageData();
  }

  protected loadPageData() {
    this.createFilterForm();
    const storedCity = this.cities().find(({ value }) => String(value) === storage.get(CITY_KEY));
    this.showCurrentPrayerTimes(storedCity);
  }

  private createFilterForm() {
    this.country = new OptionItem({ value: '1', label: this.translate.instant('forms.labels.unitedArabEmirates') });
    this.form.set(new FormGroup({}));
    this.fields.set([
      row([
        dropdown('country', 'forms.labels.country', { required: false, options: [this.country] }),
        dropdown('city', 'forms.labels.city', { required: false, search: true, options: this.cities() }),
        ...this.createDateFilterFields(),
      ]),
    ]);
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

  resetFilter() {
    this.createFilterForm();
    this.showCurrentPrayerTimes();
  }

  private showCurrentPrayerTimes(city = this.cities()[0]) {
    this.model.set({ country: this.country, city, ...this.getFilterForToday() });
    this.searchPrayerTimes();
  }

  /** Loads the prayer times for the values of the filter. If no city is selected, the visible times stay. */
  searchPrayerTimes() {
    const city = getOptionValue(this.model()['city']);
    if (!hasValue(city)) {
      // `null` shows an empty list, whereas `undefined` would show a loading state.
      this.rows.value.update((rows) => rows ?? null);
      return;
    }
    storage.set(CITY_KEY, city);
    // Copies the filter values, because the form changes the model later.
    this.loadPrayerTimes({ ...this.model() });
  }

  protected loadPrayerTimes(filter: Model) {
    this.rows.load(String(getOptionValue(filter['city'])), filter);
  }
}
