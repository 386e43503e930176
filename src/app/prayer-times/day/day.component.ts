import { Component, input, signal } from '@angular/core';
import { OptionItem } from '../../api/shared';
import { CALENDAR_LABELS, ChoiceTabsComponent } from '../choice-tabs.component';
import { GregorianDateComponent } from './gregorian-date.component';
import { HijriDateComponent } from './hijri-date.component';

/** Tab with the prayer times of one day. Users can select a Gregorian or a Hijri date. */
@Component({
  selector: 'app-day',
  imports: [ChoiceTabsComponent, GregorianDateComponent, HijriDateComponent],
  template: `
    <app-choice-tabs class="velmo-card" [labels]="labels" [(index)]="index" />
    @if (index() === 0) {
      <app-gregorian-date [cities]="cities()" />
    } @else {
      <app-hijri-date [cities]="cities()" />
    }
  `,
})
export class DayComponent {
  readonly cities = input.required<OptionItem[]>();

  readonly labels = CALENDAR_LABELS;
  readonly index = signal(0);
}
