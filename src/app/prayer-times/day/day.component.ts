import { Component } from '@angular/core';
import { ChoiceTabsComponent } from '../choice-tabs.component';
import { CityTab } from '../city-tab';
import { GregorianDateComponent } from './gregorian-date.component';
import { HijriDateComponent } from './hijri-date.component';

/** The prayer times of one day, chosen in either calendar. */
@Component({
  selector: 'app-day',
  imports: [ChoiceTabsComponent, GregorianDateComponent, HijriDateComponent],
  template: `
    <app-choice-tabs class="velmo-card" [captions]="captions" [(index)]="index" />
    @if (cities.answer(); as cities) {
      @if (index() === 0) {
        <app-gregorian-date [cities]="cities" />
      } @else {
        <app-hijri-date [cities]="cities" />
      }
    }
  `,
})
export class DayComponent extends CityTab {}
