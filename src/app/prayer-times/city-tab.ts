import { Directive, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import { PrayerTimeClient } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { answered, DataTab } from '../common/page/data-page';

export const byCalendar = ['forms.labels.useTheGregorianDate', 'forms.labels.useTheHijriDate'];

/** A tab that waits for the list of the cities. In another language it begins anew. */
@Directive()
export abstract class CityTab extends DataTab {
  private readonly client = inject(PrayerTimeClient);

  readonly captions = byCalendar;
  readonly index = signal(0);
  readonly cities = this.loads(() =>
    this.client.getAllCitiesFromLink('1', this.translate.getCurrentLang()).pipe(
      answered(),
      map((cities) => cities.map(({ value, text }) => new OptionItem({ value, label: text }))),
    ),
  );

  /** With other cities the filter would begin anew. */
  protected override refresh() {
    super.refresh(false);
  }

  protected load() {
    this.index.set(0);
    this.cities.ask();
  }
}
