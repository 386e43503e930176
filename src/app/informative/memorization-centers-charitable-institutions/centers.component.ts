import { Component, inject, input } from '@angular/core';
import {
  MemorizationCentersAndIslamicInstitutionsClient as CentersClient,
  MemorizationCentersAndIslamicInstitutionsRecord as Center,
} from '../../api/memorization-centers-and-islamic-institutions';
import { emailLinks, Facts, FactsComponent, pageLink, phoneLinks } from '../../common/page/facts.component';
import { row, text } from '../../forms/form-definition';
import { FilteredListPage, ListConfig } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';
import { PictureComponent } from '../picture.component';
import { SocialLinksComponent } from '../social-links.component';

/** List of the Islamic centres or of the Quran memorization centres, depending on `organizationType`. */
@Component({
  selector: 'app-centers',
  imports: [FactsComponent, ListComponent, PictureComponent, RowDirective, SocialLinksComponent],
  template: `
    <app-list [page]="this">
      <div *appRow="let center of this" class="velmo-record">
        <app-picture alt="identity.charityLogo.alt" [size]="80" [files]="center.documents?.['attachapicture']" />
        <div>
          <app-facts headed [record]="center" [facts]="facts" />
          @if (center.region) {
            <app-social-links labelKey="label" [organization]="center" />
          }
        </div>
      </div>
    </app-list>
  `,
})
export class CentersComponent extends FilteredListPage<Center> {
  private readonly client = inject(CentersClient);

  readonly organizationType = input.required<number>();

  override readonly config: ListConfig<Center> = {
    createFilterFields: () => [row([text('organizationName', 'forms.labels.search', { required: false })])],
    loadAll: (page, size) => this.client.getRequest(this.organizationType(), page, size),
    loadFiltered: (filter, page, size) =>
      this.client.filterCenters({ ...filter, organizationType: this.organizationType() }, page, size),
    keepPageOnReset: true,
  };

  readonly facts: Facts<Center> = (center) => [
    [
      'forms.labels.nameOfCenterInformativeService',
      pageLink(center.organizationName, '/memorization-centers-charitable-institutions/details', center.id),
    ],
    ['forms.labels.phoneInformativeService', phoneLinks(center.phone)],
    ['forms.labels.emailInformativeService', emailLinks(center.email)],
    ['forms.labels.region', center.region],
  ];
}
