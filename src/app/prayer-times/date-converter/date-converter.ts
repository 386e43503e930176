import { Directive, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { filter, Observable, throwIfEmpty } from 'rxjs';
import { PrayerTimeClient } from '../../api/prayer-time';
import { DataTab } from '../../common/page/data-page';
import { FormDefinition, FormField, Model } from '../../forms/form-definition';

/** A date in the Gregorian and in the Hijri calendar. Each array contains the year, the month and the day. */
export interface Conversion {
  hijri: (string | number)[];
  gregorian: (string | number)[];
}

/**
 * Base class of the forms that convert a date between the Gregorian and the Hijri calendar. The back office does the
 * conversion.
 */
@Directive()
export abstract class DateConverter<T> extends DataTab {
  protected readonly client = inject(PrayerTimeClient);

  readonly form = signal(new FormGroup({}));
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});
  readonly conversion = this.createLoader((date: T) =>
    this.requestConversion(date).pipe(
      filter((conversion) => !!conversion),
      throwIfEmpty(),
    ),
  );

  protected abstract createDateField(): FormField;
  protected abstract getToday(): T;
  protected abstract requestConversion(date: T): Observable<Conversion | undefined>;

  protected loadPageData() {
    this.form.set(new FormGroup({}));
    this.fields.set([this.createDateField()]);
    this.resetDate();
  }

  convertDate() {
    if (this.form().valid) this.conversion.load(this.model()['date']);
  }

  resetDate() {
    this.model.set({ date: this.getToday() });
  }
}
