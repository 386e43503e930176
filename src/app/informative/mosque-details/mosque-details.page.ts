import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { from } from 'rxjs';
import { MosqueClient, MosqueRecord } from '../../api/mosque';
import { MapComponent } from '../../device/maps/map.component';
import { DataPage } from '../../shell/data-page';
import { SkeletonLoaderComponent } from '../../shell/skeleton-loader.component';
import { dayOf, Facts, FactsComponent } from '../facts.component';
import { InformativePageComponent } from '../informative-page.component';
import { LocationDataService, placeOf } from '../location-data.service';

/** One mosque, and where it stands. */
@Component({
  selector: 'app-mosque-details',
  imports: [FactsComponent, InformativePageComponent, MapComponent, SkeletonLoaderComponent],
  template: `
    <app-informative-page title="forms.labels.mosqueDetails">
      @if (pageContent.loading()) {
        <app-skeleton-loader type="information" />
      } @else if (pageContent.answer(); as mosque) {
        <h2>{{ mosque.name }}</h2>
        <app-facts class="velmo-card" missing="---" [of]="mosque" [facts]="facts" />
        @if (placeOf(mosque); as place) {
          <app-map [center]="place" [zoom]="8" />
        }
      }
    </app-informative-page>
  `,
})
export class MosqueDetailsPage extends DataPage {
  private readonly client = inject(MosqueClient);
  private readonly location = inject(LocationDataService);
  private readonly id: string = inject(ActivatedRoute).snapshot.params['id'];

  readonly placeOf = placeOf;
  readonly pageContent = this.loads(() => this.client.getFridayKhotbaById(this.id));
  readonly myLocation = this.loads(() => from(this.location.getCurrentCoordinates()));

  readonly facts: Facts<MosqueRecord> = (mosque) => {
    const distance = this.location.distanceText(mosque, this.myLocation.answer());
    const women = mosque.femalPrayer ? 'yes' : 'no';
    return [
      ['forms.labels.mosqueCode', mosque.code],
      ['forms.labels.locationArea', mosque.area],
      ['forms.labels.region', mosque.region?.label],
      ['forms.labels.masjidkind', mosque.type],
      ['forms.labels.dateCreated', dayOf(mosque.constructionDate)],
      ['forms.labels.capacity', mosque.maleWorshipersNumber],
      !!mosque.femalPrayer && ['forms.labels.womenCapacity', mosque.femaleWorshipersNumber],
      !!distance && ['forms.labels.distance', distance],
      ['forms.labels.womenMosque', this.translate.instant(`dashboard.generalInformation.headers.${women}`)],
    ];
  };

  protected load() {
    this.pageContent.ask();
    this.myLocation.ask();
  }
}

export const MosqueDetailsPageModule: Routes = [{ path: '', component: MosqueDetailsPage }];
