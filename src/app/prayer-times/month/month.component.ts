import { Component } from '@angular/core';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { ChoiceTabsComponent } from '../choice-tabs.component';
import { CityTab } from '../city-tab';
import { GregorianMonthComponent } from './gregorian-month.component';
import { HijriMonthsComponent } from './hijri-months.component';

/** Tab with the prayer times of one month. Users can select a Gregorian or a Hijri month. */
@Component({
  selector: 'app-month',
  imports: [ChoiceTabsComponent, GregorianMonthComponent, HijriMonthsComponent, LoadedDirective],
  template: `
    <app-choice-tabs class="velmo-card" [labels]="labels" [(index)]="index" />
    <ng-container *appLoaded="cities; let cities">
      @if (cities) {
        @if (index() === 0) {
          <app-gregorian-month [cities]="cities" />
        } @else {
          <app-hijri-months [cities]="cities" />
        }
      }
    </ng-container>
  `,
})
export class MonthComponent extends CityTab {}
