import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton, IonIcon, IonRouterLink } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { from } from 'rxjs';
import { formatUaeDate } from '../../api/core/uae-time';
import { LookupsClient } from '../../api/lookups';
import { MosqueClient, MosqueFilter, MosqueRecord } from '../../api/mosque';
import { OptionItem } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { normalizeNumber } from '../../common/input-normalization';
import { Facts, FactsComponent } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { dropdown, row, text } from '../../forms/form-definition';
import { FilteredListPage, getFilledValues, ListConfig } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';
import { LocationDataService } from '../location-data.service';

const optional = { required: false };

/** Page that lists the mosques with their distance from the user, and finds the nearest one. */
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
        <ion-button fill="outline" (click)="openNearestMosque()">
          <ion-icon slot="start" name="location-outline" aria-hidden="true" />
          {{ 'forms.buttons.nearestMasjid.label' | translate }}
        </ion-button>
        <ng-container *appRow="let mosque of this">
          <app-facts headed [record]="mosque" [facts]="facts" />
          @let label = 'forms.buttons.details.label' | translate;
          <ion-button
            fill="clear"
            attr.aria-label="{{ label }} {{ mosque.name }}"
            [routerLink]="getDetailsLink(mosque)"
          >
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

  override readonly config: ListConfig<MosqueRecord> = {
    createFilterFields: () => [
      row([
        text('code', 'forms.labels.mosqueCode', { ...optional, summaryLabel: 'forms.labels.mosqueCode' }),
        text('name', 'forms.labels.name', optional),
        dropdown('femalPrayer', 'forms.labels.femalePrayer', {
          ...optional,
          search: true,
          summaryLabel: 'forms.labels.femalePrayer',
          options: this.getYesNoOptions(),
        }),
        dropdown('area', 'forms.labels.region', { ...optional, search: true, from: () => this.lookups.getAllRegion() }),
      ]),
    ],
    loadAll: (page, size) => this.client.filterMosque(new MosqueFilter(), page, size),
    loadFiltered: (filter, page, size) =>
      this.client.filterMosque({ ...filter, code: filter['code'] && normalizeNumber(filter['code']) }, page, size),
  };

  readonly facts: Facts<MosqueRecord> = (mosque) => [
    ['forms.labels.name', mosque.name],
    ['forms.labels.mosqueCode', mosque.code],
    ['forms.labels.region', mosque.region?.label],
    ['forms.labels.distance', this.location.getDistanceText(mosque)],
    ['forms.labels.dateCreated', formatUaeDate(mosque.constructionDate)],
  ];

  override ionViewWillEnter() {
    super.ionViewWillEnter();
    this.updateDistances();
  }

  /**
   * Requests the position of the user, from which the list computes the distances. Uses no loader, because loaders repeat
   * a failed call when the app resumes, and the permission dialog itself resumes the app.
   */
  private async updateDistances() {
    const position = await this.location.getCurrentCoordinates();
    if (position || this.isHidden || this.location.hasShownError) return;
    this.location.hasShownError = true;
    this.showLocationError();
  }

  private showLocationError() {
    this.commonService.showMessageBar(this.translate.instant('forms.notifications.submit.enableLocation'));
  }

  getDetailsLink(mosque: MosqueRecord) {
    return ['/list-of-mosques-and-search-mosque/details', mosque.id];
  }

  /** Opens the details of the nearest mosque that matches the filter. */
  async openNearestMosque() {
    const position = await this.commonService.send(from(this.location.getCurrentCoordinates()));
    if (!position) return this.showLocationError();

    const filter = getFilledValues(this.model());
    // Without a page size, the response contains all mosques, not only one page of them.
    const mosques = await this.commonService.send(this.config.loadFiltered(filter, 1, null));
    if (!mosques) return this.commonService.showGenericError();

    const nearestMosque = this.location.findNearestMosque(mosques.items ?? [], position);
    if (nearestMosque) this.commonService.openNextPage(this.getDetailsLink(nearestMosque));
    else this.commonService.showMessageBar(this.translate.instant('not-found.noItemsFound'));
  }

  private getYesNoOptions() {
    return [
      new OptionItem({ value: '0', label: this.translate.instant('forms.labels.yes') }),
      new OptionItem({ value: '1', label: this.translate.instant('forms.labels.no') }),
    ];
  }
}

export const ListOfMosquesAndSearchMosquePageModule: Routes = [
  { path: '', component: ListOfMosquesAndSearchMosquePage },
];
