import { Component } from '@angular/core';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { ChoiceTabsComponent } from '../choice-tabs.component';
import { CityTab } from '../city-tab';
import { GregorianDateComponent } from './gregorian-date.component';
import { HijriDateComponent } from './hijri-date.component';

/** Tab with the prayer times of one day. Users can select a Gregorian or a Hijri date. */
@Component({
  selector: 'app-day',
  imports: [ChoiceTabsComponent, GregorianDateComponent, HijriDateComponent, LoadedDirective],
  template: `
    <app-choice-tabs class="velmo-card" [labels]="labels" [(index)]="index" />
    <ng-container *appLoaded="cities; let cities">
      @if (cities) {
        @if (index() === 0) {
          <app-gregorian-date [cities]="cities" />
        } @else {
          <app-hijri-date [cities]="cities" />
        }
      }
    </ng-container>
  `,
})
export class DayComponent extends CityTab {}
