import { Component } from '@angular/core';
import { map } from 'rxjs';
import { dateText, partsOf } from '../../api/core/clock';
import { inYears } from '../../forms/dates';
import { dateField } from '../../forms/definition';
import { ConversionComponent } from './conversion.component';
import { Converter } from './converter';

@Component({
  selector: 'app-from-gregorian-to-hijri',
  imports: [ConversionComponent],
  template: `<app-conversion [by]="this" />`,
})
export class FromGregorianToHijriComponent extends Converter<string> {
  protected dateField() {
    const [minDate, maxDate] = [inYears(-100), inYears(100)];
    return dateField('date', 'forms.labels.dateOfSermon', { hideRequiredMarker: true, minDate, maxDate });
  }

  protected today() {
    return new Date().toISOString();
  }

  protected convert(date: string) {
    const { year, month, day } = partsOf(date);
    const gregorian = [year, month + 1, day];
    return this.client
      .converterGregorianDatesToHijriFromLink(dateText(date, 'YYYY/MM/DD'))
      .pipe(map((answer) => answer?.hijriDate && { gregorian, hijri: answer.hijriDate.split('/') }));
  }
}
