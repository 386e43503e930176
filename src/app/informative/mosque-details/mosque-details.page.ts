import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { dateText } from '../../api/core/clock';
import { MosqueClient, MosqueRecord } from '../../api/mosque';
import { Facts, FactsComponent } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { MapComponent } from '../../device/maps/map.component';
import { DetailsPage } from '../details-page';
import { LocationDataService, placeOf } from '../location-data.service';

/** One mosque, and where it stands. */
@Component({
  selector: 'app-mosque-details',
  imports: [FactsComponent, InformativePageComponent, MapComponent],
  template: `
    <app-informative-page title="forms.labels.mosqueDetails" [textOnly]="true" [of]="pageContent">
      @if (pageContent.answer(); as mosque) {
        <h2>{{ mosque.name }}</h2>
        <app-facts class="velmo-card" missing="---" [of]="mosque" [facts]="facts" />
        @if (placeOf(mosque); as place) {
          <app-map [center]="place" [zoom]="8" [markerName]="mosque.name" />
        }
      }
    </app-informative-page>
  `,
})
export class MosqueDetailsPage extends DetailsPage<MosqueRecord> {
  private readonly client = inject(MosqueClient);
  private readonly location = inject(LocationDataService);

  readonly placeOf = placeOf;
  readonly myLocation = this.loads(() => this.location.getCurrentCoordinates());

  readonly facts: Facts<MosqueRecord> = (mosque) => {
    const distance = this.location.distanceText(mosque, this.myLocation.answer());
    const women = mosque.femalPrayer ? 'yes' : 'no';
    return [
      ['forms.labels.mosqueCode', mosque.code],
      ['forms.labels.locationArea', mosque.area],
      ['forms.labels.region', mosque.region?.label],
      ['forms.labels.masjidkind', mosque.type],
      ['forms.labels.dateCreated', dateText(mosque.constructionDate)],
      ['forms.labels.capacity', mosque.maleWorshipersNumber],
      !!mosque.femalPrayer && ['forms.labels.womenCapacity', mosque.femaleWorshipersNumber],
      !!distance && ['forms.labels.distance', distance],
      ['forms.labels.womenMosque', this.translate.instant(`dashboard.generalInformation.headers.${women}`)],
    ];
  };

  protected read(id: string) {
    return this.client.getFridayKhotbaById(id);
  }

  protected override load() {
    super.load();
    this.myLocation.ask();
  }
}

export const MosqueDetailsPageModule: Routes = [{ path: '', component: MosqueDetailsPage }];
