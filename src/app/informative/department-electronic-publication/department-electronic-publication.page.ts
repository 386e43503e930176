import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { ElectronicPublicationClient, ElectronicPublicationRecord } from '../../api/electronic-publication';
import { CommonService } from '../../common/common.service';
import { Facts, FactsComponent, starRating, toTextOrSpace } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { row, text } from '../../forms/form-definition';
import { FilteredListPage, ListConfig } from '../filtered-list/filtered-list-page';
import { ListComponent } from '../filtered-list/list.component';
import { RowDirective } from '../filtered-list/row.directive';
import { PictureComponent } from '../picture.component';

/**
 * Page that lists the department's publications. The back office counts how often users open and download each
 * publication.
 */
@Component({
  selector: 'app-department-electronic-publication',
  imports: [
    FactsComponent,
    InformativePageComponent,
    IonButton,
    ListComponent,
    PictureComponent,
    RowDirective,
    TranslatePipe,
  ],
  template: `
    <app-informative-page title="header.departmentsElectronicPublications.label">
      <app-list [page]="this">
        <div *appRow="let publication of this" class="velmo-record">
          <app-picture
            labelKey="forms.labels.editionCover"
            alt="identity.publication.alt"
            [size]="80"
            [files]="publication.documents?.['publicationcover']"
          />
          <div>
            <app-facts headed [record]="publication" [facts]="facts" />
            <span class="velmo-unseen">{{ 'forms.labels.action' | translate }}</span>
            @if (publication.documents?.['attachabook']?.length) {
              <ion-button
                fill="outline"
                attr.aria-label="{{ 'forms.buttons.download.label' | translate }}: {{ publication.publicationName }}"
                (click)="downloadFile(publication)"
              >
                {{ 'forms.buttons.download.label' | translate }}
              </ion-button>
            }
          </div>
        </div>
      </app-list>
    </app-informative-page>
  `,
  styles: 'ion-button { margin-block-start: var(--velmo-space-2); }',
})
export class DepartmentElectronicPublicationPage extends FilteredListPage<ElectronicPublicationRecord> {
  private readonly client = inject(ElectronicPublicationClient);
  private readonly commonService = inject(CommonService);

  override readonly config: ListConfig<ElectronicPublicationRecord> = {
    createFilterFields: () => [row([text('wordsearch', 'forms.labels.search', { required: false })])],
    loadAll: (page, size) => this.client.getAllElectronicPublication(page, size),
    loadFiltered: (filter, page, size) => this.client.filterElectronicPublication(page, size, filter),
  };

  readonly facts: Facts<ElectronicPublicationRecord> = (publication) => [
    [
      'forms.labels.publicationName',
      publication.publicationName && {
        text: publication.publicationName,
        tap: () => this.navigateToDetailsPage(publication),
      },
    ],
    ['forms.labels.author', publication.author],
    ['forms.labels.overallRating', starRating(publication.rating)],
    ['forms.labels.type', publication.category],
    ['forms.labels.edition', publication.edition],
    ['forms.labels.investigator', publication.investigator],
    ['forms.labels.partsNumber', publication.partsNumber],
    ['forms.labels.publicationYear', publication.publicationYear],
    ['forms.labels.readTimes', toTextOrSpace(publication.numberOfReadingTimes)],
    ['forms.labels.downloadTimes', toTextOrSpace(publication.downloadTimes)],
  ];

  /**
   * Opens the details of a publication and counts the visit. Ignores errors of the counter, because they do not affect
   * the user.
   */
  navigateToDetailsPage(publication: ElectronicPublicationRecord) {
    this.client.updateNumberOfRead(publication).subscribe({ error: () => undefined });
    this.commonService.openNextPage(['/department-electronic-publication/details', publication.id]);
  }

  /** Downloads the book and counts the download. A second tap on the button during the download has no effect. */
  async downloadFile(publication: ElectronicPublicationRecord) {
    const book = publication.documents?.['attachabook']?.[0];
    if (!book) return;
    const download = () => {
      this.countDownload(publication);
      return this.commonService.downloadFile(book, book.downloadUrl);
    };
    await this.runUnlessActionIsRunning(download, publication.id);
  }

  private countDownload(publication: ElectronicPublicationRecord) {
    this.client.updateNumberOfDownload(publication).subscribe({
      next: () => this.rows.reload(),
      error: () => undefined,
    });
  }
}

export const DepartmentElectronicPublicationPageModule: Routes = [
  { path: '', component: DepartmentElectronicPublicationPage },
  {
    path: 'department-details',
    loadChildren: () =>
      import('../department-details/department-details.page').then((page) => page.DepartmentDetailsPageModule),
  },
];
