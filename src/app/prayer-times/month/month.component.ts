import { Component, input, signal } from '@angular/core';
import { OptionItem } from '../../api/shared';
import { CALENDAR_LABELS, ChoiceTabsComponent } from '../choice-tabs.component';
import { GregorianMonthComponent } from './gregorian-month.component';
import { HijriMonthsComponent } from './hijri-months.component';

/** Tab with the prayer times of one month. Users can select a Gregorian or a Hijri month. */
@Component({
  selector: 'app-month',
  imports: [ChoiceTabsComponent, GregorianMonthComponent, HijriMonthsComponent],
  template: `
    <app-choice-tabs class="velmo-card" [labels]="labels" [(index)]="index" />
    @if (index() === 0) {
      <app-gregorian-month [cities]="cities()" />
    } @else {
      <app-hijri-months [cities]="cities()" />
    }
  `,
})
export class MonthComponent {
  readonly cities = input.required<OptionItem[]>();

  readonly labels = CALENDAR_LABELS;
  readonly index = signal(0);
}
