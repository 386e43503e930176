import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { CityTab } from '../city-tab';
import { RamadanTimesComponent } from './ramadan-times.component';

/** Tab with the Ramadan timetable of a city. */
@Component({
  selector: 'app-ramadan-schedule',
  imports: [LoadedDirective, RamadanTimesComponent, TranslatePipe],
  template: `
    <ng-container *appLoaded="cities; let cities">
      @if (cities) {
        <app-ramadan-times [cities]="cities" />
      } @else {
        <p class="velmo-card velmo-empty" role="status">{{ 'not-found.noItemsFound' | translate }}</p>
      }
    </ng-container>
  `,
})
export class RamadanScheduleComponent extends CityTab {}
