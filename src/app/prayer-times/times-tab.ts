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

/** Prayer times of one city, which holds for all tabs and visits. They follow the filter when it is sent. */
@Directive()
export abstract class TimesTab<T> extends DataPage implements Filter, OnChanges {
  protected readonly client = inject(PrayerTimeClient);

  readonly cities = input.required<OptionItem[]>();

  readonly form = signal(new FormGroup({}));
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});
  abstract readonly rows: DataLoader<T | null, [city: string, filter: Model]>;

  /** The city whose times are on show. Whoever has looked up another one reads its times from then on. */
  readonly cityName = computed(() => withCurrentLabels(this.rows.valueArgs()?.[1]['city'], this.cities())?.label);

  private country!: OptionItem;

  /** What the filter asks for beside the city. */
  protected abstract createDateFields(): FormField[];
  protected abstract getToday(): Model;

  ngOnChanges() {
    this.load();
  }

  protected load() {
    this.createFilter();
    const storedCity = this.cities().find(({ value }) => String(value) === storage.get(CITY_KEY));
    this.searchCity(storedCity);
  }

  private createFilter() {
    this.country = new OptionItem({ value: '1', label: this.translate.instant('forms.labels.unitedArabEmirates') });
    this.form.set(new FormGroup({}));
    this.fields.set([
      row([
        dropdown('country', 'forms.labels.country', { required: false, options: [this.country] }),
        dropdown('city', 'forms.labels.city', { required: false, search: true, options: this.cities() }),
        ...this.createDateFields(),
      ]),
    ]);
  }

  /** A time of day in the current language. */
  formatTime(date: Date | string | undefined): string | undefined {
    const parsedDate = parseDateTime(date);
    return parsedDate && formatTime(parsedDate, this.translate.currentLang());
  }

  /** A date, or some of its parts, in the current language. */
  formatDateParts(date: Date | string | undefined, parts: Intl.DateTimeFormatOptions): string | undefined {
    const parsedDate = parseDateTime(date);
    return parsedDate && formatDateParts(parsedDate, this.translate.currentLang(), parts);
  }

  resetFilter() {
    this.createFilter();
    this.searchCity();
  }

  private searchCity(city = this.cities()[0]) {
    this.model.set({ country: this.country, city, ...this.getToday() });
    this.search();
  }

  /** Without a city there is nothing to ask: what is shown stays. */
  search() {
    const city = getOptionValue(this.model()['city']);
    if (!hasValue(city)) {
      this.rows.value.update((rows) => rows ?? null);
      return;
    }
    storage.set(CITY_KEY, city);
    // the form writes into its model
    this.loadRows({ ...this.model() });
  }

  protected loadRows(filter: Model) {
    this.rows.load(String(getOptionValue(filter['city'])), filter);
  }
}
