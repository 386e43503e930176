import { computed, Directive, inject, input, OnChanges, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { readMoment } from '../api/core/clock';
import { PrayerTimeClient } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { DataPage, Load } from '../common/page/data-page';
import { storage } from '../common/storage';
import { isMade, renamed, valueOf } from '../forms/choice-lists.service';
import { dateWords, timeText } from '../forms/dates';
import { Definition, FormField, Model, pickList, row } from '../forms/definition';
import { Filter } from '../forms/filter.component';

const CITY = 'prayerTimesCity';

/** Prayer times of one city, which holds for all tabs and visits. They follow the filter when it is sent. */
@Directive()
export abstract class TimesTab<T> extends DataPage implements Filter, OnChanges {
  protected readonly client = inject(PrayerTimeClient);

  readonly cities = input.required<OptionItem[]>();

  readonly form = signal(new FormGroup({}));
  readonly fields = signal<Definition>([]);
  readonly model = signal<Model>({});
  abstract readonly rows: Load<T | null, [city: string, filter: Model]>;

  /** The city whose times are on show. Whoever has looked up another one reads its times from then on. */
  readonly town = computed(() => renamed(this.rows.question()?.[1]['city'], this.cities())?.label);

  private country!: OptionItem;

  /** What the filter asks for beside the city. */
  protected abstract dateFields(): FormField[];
  protected abstract today(): Model;

  ngOnChanges() {
    this.load();
  }

  protected load() {
    this.draw();
    this.begin(this.cities().find(({ value }) => String(value) === storage.get(CITY)));
  }

  private draw() {
    this.country = new OptionItem({ value: '1', label: this.translate.instant('forms.labels.unitedArabEmirates') });
    this.form.set(new FormGroup({}));
    this.fields.set([
      row([
        pickList('country', 'forms.labels.country', { required: false, options: [this.country] }),
        pickList('city', 'forms.labels.city', { required: false, search: true, options: this.cities() }),
        ...this.dateFields(),
      ]),
    ]);
  }

  /** A time of day in the current language. */
  writeTime(date: Date | string | undefined): string | undefined {
    const moment = readMoment(date);
    return moment && timeText(moment, this.translate.currentLang());
  }

  /** A date, or some of its parts, in the current language. */
  write(date: Date | string | undefined, parts: Intl.DateTimeFormatOptions): string | undefined {
    const moment = readMoment(date);
    return moment && dateWords(moment, this.translate.currentLang(), parts);
  }

  resetFilter() {
    this.draw();
    this.begin();
  }

  private begin(city = this.cities()[0]) {
    this.model.set({ country: this.country, city, ...this.today() });
    this.search();
  }

  /** Without a city there is nothing to ask: what is shown stays. */
  search() {
    const city = valueOf(this.model()['city']);
    if (!isMade(city)) return this.rows.answer.update((held) => held ?? null);
    storage.set(CITY, city);
    // the form writes into its model
    this.askFor({ ...this.model() });
  }

  protected askFor(filter: Model) {
    this.rows.ask(String(valueOf(filter['city'])), filter);
  }
}
