import { Directive, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Observable } from 'rxjs';
import { PrayerTimeClient } from '../../api/prayer-time';
import { DataPage } from '../../common/page/data-page';
import { FormField, Model } from '../../forms/form-definition';

/** A date in both calendars, as the back office formats it: "1445/9/1" and "2024/3/11". */
export interface Conversion {
  hijri: string;
  gregorian: string;
}

/**
 * Base class of the forms that convert a date between the Gregorian and the Hijri calendar. The back office does the
 * conversion.
 */
@Directive()
export abstract class DateConverter<T> extends DataPage {
  protected readonly client = inject(PrayerTimeClient);

  readonly form = new FormGroup({});
  readonly fields = [this.createDateField()];
  readonly model = signal<Model>({ date: this.getToday() });
  readonly conversion = this.createLoader((date: T) => this.requestConversion(date));

  protected abstract createDateField(): FormField;
  protected abstract getToday(): T;
  protected abstract requestConversion(date: T): Observable<Conversion>;

  protected loadPageData() {
    // Does nothing, because the user starts the conversion.
  }

  convertDate() {
    if (this.form.valid) this.conversion.load(this.model()['date']);
  }

  resetDate() {
    this.model.set({ date: this.getToday() });
  }
}
