import { Component, inject, input } from '@angular/core';
import {
  MemorizationCentersAndIslamicInstitutionsClient as CentersClient,
  MemorizationCentersAndIslamicInstitutionsRecord as Center,
} from '../../api/memorization-centers-and-islamic-institutions';
import { Facts, FactsComponent, linkTo, mail, phone } from '../../common/page/facts.component';
import { row, text } from '../../forms/definition';
import { ListDeclaration } from '../filtered-list/filtered-list-page';
import { FilteredListTab } from '../filtered-list/filtered-list-tab';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';
import { PictureComponent } from '../picture.component';
import { SocialLinksComponent } from '../social-links.component';

/** The centres of one type. */
@Component({
  selector: 'app-centers',
  imports: [FactsComponent, ListComponent, PictureComponent, RowDirective, SocialLinksComponent],
  template: `
    <app-list [page]="this">
      <div *appRow="let center of this" class="velmo-record">
        <app-picture alt="identity.charityLogo.alt" [size]="80" [files]="center.documents?.['attachapicture']" />
        <div>
          <app-facts headed [of]="center" [facts]="facts" />
          @if (center.region) {
            <app-social-links caption="label" [of]="center" />
          }
        </div>
      </div>
    </app-list>
  `,
})
export class CentersComponent extends FilteredListTab<Center> {
  private readonly client = inject(CentersClient);

  readonly organizationType = input.required<number>();

  override readonly list: ListDeclaration<Center> = {
    filter: () => [row([text('organizationName', 'forms.labels.search', { required: false })])],
    all: (page, size) => this.client.getRequest(this.organizationType(), page, size),
    search: (filter, page, size) =>
      this.client.filterCenters({ ...filter, organizationType: this.organizationType() }, page, size),
    keepsPage: true,
  };

  readonly facts: Facts<Center> = (center) => [
    [
      'forms.labels.nameOfCenterInformativeService',
      linkTo(center.organizationName, '/memorization-centers-charitable-institutions/details', center.id),
    ],
    ['forms.labels.phoneInformativeService', phone(center.phone)],
    ['forms.labels.emailInformativeService', mail(center.email)],
    ['forms.labels.region', center.region],
  ];
}
