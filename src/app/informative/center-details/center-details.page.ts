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
import { ShareComponent } from '../share.component';
import { SocialLinksComponent } from '../social-links.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page with the details of an Islamic centre or a Quran memorization centre. */
@Component({
  selector: 'app-center-details',
  imports: [
    FactsComponent,
    InformativePageComponent,
    PictureComponent,
    ShareComponent,
    SocialLinksComponent,
    TranslatePipe,
    HtmlTextDirective,
  ],
  template: `
    <app-informative-page title="forms.labels.centerDetails" [loader]="pageContent">
      @if (pageContent.value(); as center) {
        <div class="velmo-heading-row">
          <h2>{{ center.organizationName }}</h2>
          <app-share
            [title]="center.organizationName"
            [path]="'memorization-centers-charitable-institutions/details/' + id"
          />
        </div>
        <app-picture alt="identity.organizationLogo.alt" [size]="200" [files]="center.documents?.['attachapicture']" />
        <p [appOutsideText]="center.descriptions || '---'"></p>
        <app-facts class="velmo-card" missingText="---" [record]="center" [facts]="facts" />
        <h3>{{ 'forms.labels.socialMediaLinks' | translate }}</h3>
        <app-social-links labelKey="label" [organization]="center" />
      }
    </app-informative-page>
  `,
})
export class CenterDetailsPage extends DetailsPage<Center> {
  private readonly client = inject(CentersClient);

  readonly facts: Facts<Center> = (center) => [
    ['forms.labels.activityTypeInformativeService', center.activityType],
    ['forms.labels.phoneNumber', phoneLinks(center.phone)],
    ['forms.labels.envoyNumber', center.envoyNumber],
    ['forms.labels.emailInformativeServices', emailLinks(center.email)],
    ['forms.labels.onlineUrl', websiteLinks(center.onlineURL)],
    ['forms.labels.region', center.region],
    ['forms.labels.address', center.address],
    ['forms.labels.linkOfSpatialMap', websiteLinks(center.linkOfSpatialMap)],
  ];

  protected loadRecord(centerId: string) {
    return this.client.getCentersById(centerId);
  }
}

export const CenterDetailsPageModule: Routes = [{ path: '', component: CenterDetailsPage }];
