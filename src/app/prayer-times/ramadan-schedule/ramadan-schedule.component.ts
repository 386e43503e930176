import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SkeletonLoaderComponent } from '../../shell/skeleton-loader.component';
import { CityTab } from '../city-tab';
import { RamadanTimesComponent } from './ramadan-times.component';

/** The Ramadan timetable of a city. */
@Component({
  selector: 'app-ramadan-schedule',
  imports: [RamadanTimesComponent, SkeletonLoaderComponent, TranslatePipe],
  template: `
    @if (cities.answer(); as cities) {
      <app-ramadan-times [cities]="cities" />
    } @else if (cities.loading()) {
      <app-skeleton-loader type="information" />
    } @else {
      <p class="velmo-card velmo-empty" role="status">{{ 'not-found.noItemsFound' | translate }}</p>
    }
  `,
})
export class RamadanScheduleComponent extends CityTab {}
