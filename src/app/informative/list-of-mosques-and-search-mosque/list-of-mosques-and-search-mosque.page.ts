import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton, IonIcon, IonRouterLink } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin, of } from 'rxjs';
import { dateText } from '../../api/core/clock';
import { LookupsClient } from '../../api/lookups';
import { MosqueClient, MosqueFilter, MosqueRecord } from '../../api/mosque';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { plainNumber } from '../../common/entries';
import { Facts, FactsComponent } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { pickList, row, text } from '../../forms/definition';
import { isWrong } from '../../forms/filter.component';
import { GuideService } from '../../forms/guide.service';
import { filled, FilteredListPage, ListDeclaration } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';
import { LocationDataService } from '../location-data.service';

const optional = { required: false };

/** The mosques of the department, how far away they are, and the way to the nearest one. */
@Component({
  selector: 'app-list-of-mosques-and-search-mosque',
  imports: [
    FactsComponent,
    InformativePageComponent,
    IonButton,
    IonIcon,
    IonRouterLink,
    ListComponent,
    RouterLink,
    RowDirective,
    TranslatePipe,
  ],
  template: `
    <app-informative-page title="header.listOfMosques.label">
      <app-list [page]="this" searchLabel="forms.buttons.searchMosque.label">
        <ion-button fill="outline" (click)="openNearest()">
          <ion-icon slot="start" name="location-outline" aria-hidden="true" />
          {{ 'forms.buttons.nearestMasjid.label' | translate }}
        </ion-button>
        <ng-container *appRow="let mosque of this">
          <app-facts headed [of]="mosque" [facts]="facts" />
          @let label = 'forms.buttons.details.label' | translate;
          <ion-button fill="clear" attr.aria-label="{{ label }} {{ mosque.name }}" [routerLink]="detailsOf(mosque)">
            {{ label }}
          </ion-button>
        </ng-container>
      </app-list>
    </app-informative-page>
  `,
  styles: 'app-facts + ion-button { --padding-start: 0; margin-block: -8px; }',
})
export class ListOfMosquesAndSearchMosquePage extends FilteredListPage<MosqueRecord> {
  private readonly client = inject(MosqueClient);
  private readonly lookups = inject(LookupsClient);
  private readonly location = inject(LocationDataService);
  private readonly commonService = inject(CommonService);
  private readonly guide = inject(GuideService);

  override readonly list: ListDeclaration<MosqueRecord> = {
    filter: () => [
      row([
        text('code', 'forms.labels.mosqueCode', { ...optional, named: true }),
        text('name', 'forms.labels.name', optional),
        pickList('femalPrayer', 'forms.labels.femalePrayer', {
          ...optional,
          search: true,
          named: true,
          from: () => of(this.yesAndNo()),
        }),
        pickList('area', 'forms.labels.region', { ...optional, search: true, from: () => this.lookups.getAllRegion() }),
      ]),
    ],
    all: (page, size) => this.client.filterMosque(new MosqueFilter(), page, size),
    search: (filter, page, size) =>
      this.client.filterMosque({ ...filter, code: filter['code'] && plainNumber(filter['code']) }, page, size),
  };

  readonly facts: Facts<MosqueRecord> = (mosque) => [
    ['forms.labels.name', mosque.name],
    ['forms.labels.mosqueCode', mosque.code],
    ['forms.labels.region', mosque.region?.label],
    ['forms.labels.distance', this.location.distanceText(mosque, this.myLocation.answer())],
    ['forms.labels.dateCreated', dateText(mosque.constructionDate)],
  ];

  readonly myLocation = this.loads(() => this.location.getCurrentCoordinates());

  override load() {
    super.load();
    this.myLocation.ask();
  }

  detailsOf(mosque: MosqueRecord) {
    return ['/list-of-mosques-and-search-mosque/details', mosque.id];
  }

  /** Opens the nearest of the mosques that fit the filter as it stands. */
  openNearest() {
    return this.press(async () => {
      if (isWrong(this.form())) return this.guide.toFault(this.fields());
      const mosques = this.list.search(filled(this.model()), 1, null);
      const position = this.location.getCurrentCoordinates({ pressed: true });
      const answers = await this.ask(this.commonService.covered(forkJoin([mosques, position])));
      if (!answers) return this.commonService.tellFailure();
      const [found, here] = answers;
      // whoever has no position has heard so
      if (!here) return;
      const mosque = this.location.nearest(found?.items ?? [], here);
      if (mosque) this.commonService.openNextPage(this.detailsOf(mosque));
      else this.commonService.showMessageBar(this.translate.instant('not-found.noItemsFound'));
    });
  }

  private yesAndNo() {
    return [
      new OptionItem({ value: '0', label: this.translate.instant('forms.labels.yes') }),
      new OptionItem({ value: '1', label: this.translate.instant('forms.labels.no') }),
    ];
  }
}

export const ListOfMosquesAndSearchMosquePageModule: Routes = [
  { path: '', component: ListOfMosquesAndSearchMosquePage },
];
