import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { dateField, Model } from '../../forms/definition';
import { FilterComponent } from '../../forms/filter.component';
import { aroundThisYear } from '../hijri-today';
import { DayTimes } from './day-times';

/** The prayer times of a day of the Gregorian calendar, from last year to the next. */
@Component({
  selector: 'app-gregorian-date',
  imports: [FilterComponent, LoadedDirective, TranslatePipe],
  templateUrl: './day-times.html',
  styleUrl: './day-times.css',
})
export class GregorianDateComponent extends DayTimes {
  protected dateFields() {
    return [dateField('date', 'forms.labels.dateOfSermon', { hideRequiredMarker: true, ...aroundThisYear() })];
  }

  protected today() {
    return { date: new Date().toISOString() };
  }

  protected dateOf({ date }: Model) {
    return new Date(date);
  }
}
