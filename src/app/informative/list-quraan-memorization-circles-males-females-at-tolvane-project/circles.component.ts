import { Component, inject, input } from '@angular/core';
import {
  TolvaneCentersForQuranMemorizationClient,
  TolvaneCentersForQuranMemorizationItem as Circle,
} from '../../api/tolvane-centers-for-quran-memorization';
import { Facts, FactsComponent } from '../../common/page/facts.component';
import { optionSet } from '../../forms/option-lists.service';
import { picker, row, text } from '../../forms/form-definition';
import { FilteredListPage, ListConfig } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';

export const MEN = 1;
export const WOMEN = 2;

/** List of the Quran memorization circles for men or for women. */
@Component({
  selector: 'app-circles',
  imports: [FactsComponent, ListComponent, RowDirective],
  template: `
    <app-list [page]="this">
      <app-facts *appRow="let circle of this" headed [record]="circle" [facts]="facts" />
    </app-list>
  `,
})
export class CirclesComponent extends FilteredListPage<Circle> {
  private readonly client = inject(TolvaneCentersForQuranMemorizationClient);

  readonly gender = input.required<number>();

  override readonly config: ListConfig<Circle> = {
    createFilterFields: () => [
      row([
        text('wordsearch', 'forms.labels.search', { required: false }),
        picker('memorizationTime', 'forms.labels.planningPeriod', {
          required: false,
          from: optionSet('Memorization Time', 'qz_workshop'),
        }),
      ]),
    ],
    loadAll: (page) => this.client.getRequest(this.gender(), page, 10),
    loadFiltered: (filter, page, size) => this.client.filterCenters({ ...filter, gender: this.gender() }, page, size),
  };

  readonly facts: Facts<Circle> = (circle) => {
    const isForMen = this.gender() === MEN;
    return [
      ['forms.labels.centerName', circle.centerName],
      [isForMen ? 'forms.labels.planningPeriod' : 'forms.labels.period', circle.memorizationTime?.label],
      ['forms.labels.location', circle.location],
      ['forms.labels.area', circle.region?.label],
      [isForMen ? 'forms.labels.gender' : 'forms.labels.attendanceType', circle.attendeesGender?.label],
    ];
  };
}
