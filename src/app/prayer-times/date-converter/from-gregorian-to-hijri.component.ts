import { Component } from '@angular/core';
import { map } from 'rxjs';
import { formatUaeDate, getUaeDateParts } from '../../api/core/uae-time';
import { addYearsToNow } from '../../forms/dates';
import { dateField } from '../../forms/form-definition';
import { DATE_LABEL } from '../hijri-today';
import { ConversionComponent } from './conversion.component';
import { DateConverter } from './date-converter';

@Component({
  selector: 'app-from-gregorian-to-hijri',
  imports: [ConversionComponent],
  template: `<app-conversion [tab]="this" />`,
})
export class FromGregorianToHijriComponent extends DateConverter<string> {
  protected createDateField() {
    const [minDate, maxDate] = [addYearsToNow(-100), addYearsToNow(100)];
    return dateField('date', DATE_LABEL, { hideRequiredMarker: true, minDate, maxDate });
  }

  protected getToday() {
    return new Date().toISOString();
  }

  /** Converts a Gregorian date to the Hijri calendar, for example 2024/3/11 to 1445/9/1. */
  protected requestConversion(date: string) {
    // `month` starts at 0, as in a JavaScript date.
    const { year, month, day } = getUaeDateParts(date);
    const gregorian = `${year}/${month + 1}/${day}`;
    return this.client.converterGregorianDatesToHijriFromLink(formatUaeDate(date, 'YYYY/MM/DD')).pipe(
      map((response) => {
        if (!response?.hijriDate) throw new Error('The back office has not converted the date.');
        return { gregorian, hijri: response.hijriDate };
      }),
    );
  }
}
