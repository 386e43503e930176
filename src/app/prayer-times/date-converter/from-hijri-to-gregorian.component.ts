import { Component } from '@angular/core';
import { map } from 'rxjs';
import { HijriDate } from '../../common/hijri';
import { hijriDateField } from '../../forms/definition';
import { storedHijriToday } from '../hijri-today';
import { ConversionComponent } from './conversion.component';
import { Converter } from './converter';

@Component({
  selector: 'app-from-hijri-to-gregorian',
  imports: [ConversionComponent],
  template: `<app-conversion [by]="this" />`,
})
export class FromHijriToGregorianComponent extends Converter<HijriDate> {
  protected dateField() {
    return hijriDateField('date', 'forms.labels.dateOfSermon', { hideRequiredMarker: true });
  }

  protected today() {
    return storedHijriToday();
  }

  protected convert({ year, month, day }: HijriDate) {
    const hijri = [year, month, day];
    return this.client
      .converterHijriToGregorianDatesFromLink(hijri.join('/'))
      .pipe(map((answer) => answer?.gregorianDate && { hijri, gregorian: answer.gregorianDate.split('/') }));
  }
}
