import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import {
  MemorizationCentersAndIslamicInstitutionsClient as CentersClient,
  MemorizationCentersAndIslamicInstitutionsRecord as Center,
} from '../../api/memorization-centers-and-islamic-institutions';
import { emailLinks, Facts, FactsComponent, phoneLinks, websiteLinks } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { DetailsPage } from '../details-page';
import { PictureComponent } from '../picture.component';
import { SocialLinksComponent } from '../social-links.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page with the details of a charity association. */
@Component({
  selector: 'app-charity-association-details',
  imports: [
    FactsComponent,
    InformativePageComponent,
    PictureComponent,
    SocialLinksComponent,
    TranslatePipe,
    HtmlTextDirective,
  ],
  template: `
    <app-informative-page title="forms.labels.detailsOfinstitutionsAndCharities" [loader]="pageContent">
      @if (pageContent.value(); as charity) {
        <h2>{{ charity.organizationName }}</h2>
        <app-picture alt="identity.organizationLogo.alt" [size]="200" [files]="charity.documents?.['attachapicture']" />
        <p [appOutsideText]="charity.descriptions"></p>
        <app-facts class="velmo-card" missingText="---" [record]="charity" [facts]="facts" />
        <h3>{{ 'forms.labels.socialMediaLinks' | translate }}</h3>
        <app-social-links labelKey="title" [organization]="charity" />
      }
    </app-informative-page>
  `,
})
export class CharityAssociationDetailsPage extends DetailsPage<Center> {
  private readonly client = inject(CentersClient);

  readonly facts: Facts<Center> = (charity) => [
    ['forms.labels.activityType', charity.activityType],
    ['forms.labels.phoneNumber', phoneLinks(charity.phone)],
    ['forms.labels.envoyNumber', charity.envoyNumber === '0' ? undefined : charity.envoyNumber],
    ['forms.labels.email', emailLinks(charity.email)],
    ['forms.labels.onlineURL', websiteLinks(charity.onlineURL)],
    ['forms.labels.region', charity.region],
    ['forms.labels.address', charity.address],
    ['forms.labels.charityTypeInformativeService', charity.charityType],
    ['forms.labels.linkOfSpatialMap', websiteLinks(charity.linkOfSpatialMap)],
  ];

  protected loadRecord(charityId: string) {
    return this.client.getCentersById(charityId);
  }
}

export const CenterDetailsPageModule: Routes = [{ path: '', component: CharityAssociationDetailsPage }];
