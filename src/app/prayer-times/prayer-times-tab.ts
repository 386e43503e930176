import { computed, Directive, effect, inject, input, OnChanges, signal, untracked } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { formatUaeDate, parseDateTime } from '../api/core/uae-time';
import { PrayerTimeClient } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { DataLoader, DataPage } from '../common/page/data-page';
import { storage } from '../common/storage';
import { getOptionValue, hasValue, withCurrentLabels } from '../forms/option-lists.service';
import { formatDateParts, formatTime } from '../forms/dates';
import { dropdown, FormDefinition, FormField, Model, row } from '../forms/form-definition';
import { Filter } from '../forms/filter.component';
import { getStoredHijriToday, latestHijriDate } from './hijri-today';

const CITY_KEY = 'prayerTimesCity';

const getToday = () => `${formatUaeDate(new Date())} ${JSON.stringify(getStoredHijriToday())}`;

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
  readonly cityName = computed(() => withCurrentLabels(this.rows.args()?.[1]['city'], this.cities())?.label);

  private country!: OptionItem;
  /** Today's Gregorian and Hijri date when the filter was last reset. */
  private loadedOn = '';

  constructor() {
    super();
    // The back office can send another Hijri date for today after the tab has opened.
    effect(() => {
      if (latestHijriDate()) untracked(() => this.showNewDay());
    });
  }

  /** Returns the date fields of the filter, which are placed below the field for the city. */
  protected abstract createDateFilterFields(): FormField[];
  protected abstract getFilterForToday(): Model;

  ngOnChanges() {
    this.loadPageData();
  }

  /** After midnight, shows the prayer times of the new day. */
  protected override refreshPageData() {
    const isNewDay = this.showNewDay();
    if (!isNewDay) super.refreshPageData();
  }

  private showNewDay(): boolean {
    const isNewDay = !!this.loadedOn && this.loadedOn !== getToday();
    if (isNewDay) this.loadPageData();
    return isNewDay;
  }

  protected loadPageData() {
    this.loadedOn = getToday();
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
  async searchPrayerTimes() {
    const city = getOptionValue(this.model()['city']);
    if (!hasValue(city)) return;
    storage.set(CITY_KEY, city);
    // Copies the filter values, because the form changes the model later.
    await this.rows.load(String(city), { ...this.model() });
  }
}
