import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { formatUaeDate } from '../../api/core/uae-time';
import { MosqueClient, MosqueRecord } from '../../api/mosque';
import { Facts, FactsComponent } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { MapComponent } from '../../device/maps/map.component';
import { DetailsPage } from '../details-page';
import { getMosquePosition, LocationDataService } from '../location-data.service';

/** Page with the details of a mosque and its position on a map. */
@Component({
  selector: 'app-mosque-details',
  imports: [FactsComponent, InformativePageComponent, MapComponent],
  template: `
    <app-informative-page title="forms.labels.mosqueDetails" [textOnly]="true" [loader]="pageContent">
      @if (pageContent.value(); as mosque) {
        <h2>{{ mosque.name }}</h2>
        <app-facts class="velmo-card" missingText="---" [record]="mosque" [facts]="facts" />
        @if (getMosquePosition(mosque); as position) {
          <app-map [center]="position" [zoom]="8" [markerName]="mosque.name" />
        }
      }
    </app-informative-page>
  `,
})
export class MosqueDetailsPage extends DetailsPage<MosqueRecord> {
  private readonly client = inject(MosqueClient);
  private readonly location = inject(LocationDataService);

  readonly getMosquePosition = getMosquePosition;

  readonly facts: Facts<MosqueRecord> = (mosque) => {
    const distance = this.location.getDistanceText(mosque);
    const hasWomenPrayer = !!mosque.femalPrayer;
    const yesOrNo = hasWomenPrayer ? 'yes' : 'no';
    return [
      ['forms.labels.mosqueCode', mosque.code],
      ['forms.labels.locationArea', mosque.area],
      ['forms.labels.region', mosque.region?.label],
      ['forms.labels.masjidkind', mosque.type],
      ['forms.labels.dateCreated', formatUaeDate(mosque.constructionDate)],
      ['forms.labels.capacity', mosque.maleWorshipersNumber],
      hasWomenPrayer && ['forms.labels.womenCapacity', mosque.femaleWorshipersNumber],
      !!distance && ['forms.labels.distance', distance],
      ['forms.labels.womenMosque', this.translate.instant(`dashboard.generalInformation.headers.${yesOrNo}`)],
    ];
  };

  protected loadRecord(mosqueId: string) {
    return this.client.getFridayKhotbaById(mosqueId);
  }
}

export const MosqueDetailsPageModule: Routes = [{ path: '', component: MosqueDetailsPage }];
