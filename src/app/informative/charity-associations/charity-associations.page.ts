import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  MemorizationCentersAndIslamicInstitutionsClient as CentersClient,
  MemorizationCentersAndIslamicInstitutionsRecord as Center,
} from '../../api/memorization-centers-and-islamic-institutions';
import { emailLinks, Facts, FactsComponent, pageLink, phoneLinks } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { row, text } from '../../forms/form-definition';
import { FilteredListPage, ListConfig } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';
import { PictureComponent } from '../picture.component';
import { SocialLinksComponent } from '../social-links.component';

const CHARITY = 266990000;

/** Page that lists the registered charity associations. */
@Component({
  selector: 'app-charity-associations',
  imports: [
    FactsComponent,
    InformativePageComponent,
    ListComponent,
    PictureComponent,
    RowDirective,
    SocialLinksComponent,
  ],
  template: `
    <app-informative-page title="header.charityAssociations.label">
      <app-list [page]="this">
        <div *appRow="let charity of this" class="velmo-record">
          <app-picture alt="identity.charityLogo.alt" [size]="80" [files]="charity.documents?.['attachapicture']" />
          <div>
            <app-facts headed [record]="charity" [facts]="facts" />
            @if (charity.region) {
              <app-social-links labelKey="title" [organization]="charity" />
            }
          </div>
        </div>
      </app-list>
    </app-informative-page>
  `,
})
export class CharityAssociationsPage extends FilteredListPage<Center> {
  private readonly client = inject(CentersClient);

  override readonly config: ListConfig<Center> = {
    createFilterFields: () => [row([text('organizationName', 'forms.labels.search', { required: false })])],
    loadAll: (page, size) => this.client.getRequest(CHARITY, page, size),
    loadFiltered: (filter, page, size) =>
      this.client.filterCenters({ ...filter, organizationType: CHARITY }, page, size),
  };

  readonly facts: Facts<Center> = (charity) => [
    ['forms.labels.nameOfInstitution', pageLink(charity.organizationName, '/charity-associations/details', charity.id)],
    ['forms.labels.contactNumber', phoneLinks(charity.phone)],
    ['forms.labels.email', emailLinks(charity.email)],
    ['forms.labels.location', charity.region],
    ['forms.labels.charityTypeInformativeService', charity.charityType],
  ];
}

export const CharityAssociationsPageModule: Routes = [{ path: '', component: CharityAssociationsPage }];
