import { Component, inject, signal } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton, IonIcon, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { ElectronicPublicationClient, ElectronicPublicationRecord } from '../../api/electronic-publication';
import { CommonService } from '../../common/common.service';
import { Facts, FactsComponent } from '../../common/page/facts.component';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { StarsComponent } from '../../common/page/stars.component';
import { StarRatingComponent } from '../../common/rating/star-rating.component';
import { DetailsPage } from '../details-page';
import { PictureComponent } from '../picture.component';
import { ShareComponent } from '../share.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page with the details and the rating of a publication, and links to related publications. */
@Component({
  selector: 'app-department-details',
  imports: [
    FactsComponent,
    InformativePageComponent,
    IonButton,
    IonIcon,
    IonRouterLinkWithHref,
    PictureComponent,
    RouterLink,
    ShareComponent,
    StarRatingComponent,
    StarsComponent,
    TranslatePipe,
    HtmlTextDirective,
  ],
  templateUrl: './department-details.page.html',
  styleUrl: './department-details.page.css',
})
export class DepartmentDetailsPage extends DetailsPage<ElectronicPublicationRecord> {
  private readonly client = inject(ElectronicPublicationClient);
  private readonly commonService = inject(CommonService);

  protected readonly emptyRecord = new ElectronicPublicationRecord();

  /** Number of stars that the user has given. */
  readonly rating = signal(0);

  readonly facts: Facts<ElectronicPublicationRecord> = (publication) => [
    ['forms.labels.author', publication.author],
    ['forms.labels.investigator', publication.investigator],
    ['forms.labels.clarificationType', publication.classification],
    ['forms.labels.publicationYear', publication.publicationYear],
    ['forms.labels.category', publication.category],
    ['forms.labels.edition', publication.edition],
    ['forms.labels.partsNumber', publication.partsNumber],
    ['forms.labels.downloadTimes', publication.downloadTimes],
    ['forms.labels.readTimes', publication.numberOfReadingTimes],
  ];

  protected loadRecord(publicationId: string) {
    return this.client.getElectronicPublicationById(publicationId);
  }

  /** Returns the related publications in two lists: publications by the same author, and similar publications. */
  getRelatedPublicationLists(publication: ElectronicPublicationRecord) {
    return [
      { title: 'forms.labels.otherPublications', publications: publication.allPublicationRelatedForAuthor },
      { title: 'forms.labels.similarEditions', publications: publication.relatedPublications },
    ];
  }

  /**
   * Saves the user's rating of the publication, and then loads the new overall rating. The selected stars stay visible,
   * also if the rating cannot be saved.
   */
  onRateChange(rate: number) {
    this.rating.set(rate);
    const publication = this.pageContent.value();
    if (!publication) return;
    this.client.updateRating({ ...publication, rate }).subscribe({
      next: () => this.pageContent.reload(),
      error: () => undefined,
    });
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
      next: () => this.pageContent.reload(),
      error: () => undefined,
    });
  }
}

export const DepartmentDetailsPageModule: Routes = [{ path: '', component: DepartmentDetailsPage }];
