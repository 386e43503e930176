import { Directive, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { PrayerTimeClient } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { DataTab, skipEmptyResponse } from '../common/page/data-page';

export const calendarLabels = ['forms.labels.useTheGregorianDate', 'forms.labels.useTheHijriDate'];

/** Base class of the tabs in which users select a city from a list. */
@Directive()
export abstract class CityTab extends DataTab {
  private readonly client = inject(PrayerTimeClient);

  readonly labels = calendarLabels;
  readonly index = signal(0);
  readonly cities = this.createLoader(() =>
    this.client.getAllCitiesFromLink('1', this.translate.getCurrentLang()).pipe(
      skipEmptyResponse(),
      map((cities) => cities.map(({ value, text }) => new OptionItem({ value, label: text }))),
    ),
  );

  /** Reloads the cities only if they failed to load, because new cities would reset the filter. */
  protected override refreshPageData() {
    this.reloadFailedData();
  }

  protected loadPageData() {
    this.index.set(0);
    this.cities.load();
  }
}
