import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton, IonRouterLink } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { formatUaeDate } from '../../api/core/uae-time';
import { FatwaArchiveClient, FatwaArchiveRecord } from '../../api/fatwa-archive';
import { CommonService } from '../../common/common.service';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { DetailsPage } from '../details-page';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page with the question and the answer of a fatwa, and links to its categories. */
@Component({
  selector: 'app-fatwa-details',
  imports: [InformativePageComponent, IonButton, IonRouterLink, RouterLink, TranslatePipe, HtmlTextDirective],
  template: `
    @let fatwa = pageContent.value() ?? emptyRecord;
    @let categoryId = fatwa.classification?.value;
    <app-informative-page title="forms.labels.fatwaDetails" [loader]="pageContent">
      <h2>{{ fatwa.title }}</h2>
      <p class="velmo-muted">{{ fatwa.itemId }}</p>
      <div class="velmo-card">
        <h3>{{ 'forms.labels.questionView' | translate }}</h3>
        <p [appOutsideText]="fatwa.question"></p>
        <h3>{{ 'forms.labels.answerView' | translate }}</h3>
        <p #answer [appOutsideText]="fatwa.answer"></p>
      </div>
      @if (fatwa.classification?.label; as label) {
        <h3>{{ 'forms.labels.mainCategory' | translate }}</h3>
        <ion-button fill="outline" routerLink="/fatwa-archive" [queryParams]="{ categoryId }">{{ label }}</ion-button>
      }
      @if (fatwa.minorClassification?.label; as label) {
        <h3>{{ 'forms.labels.subCategory' | translate }}</h3>
        <ion-button
          fill="outline"
          routerLink="/fatwa-archive"
          [queryParams]="{ categoryId, subCategoryId: fatwa.minorClassification?.value }"
        >
          {{ label }}
        </ion-button>
      }
      <p>
        {{ 'forms.labels.lastUpdate' | translate }} <bdi>{{ formatUaeDate(fatwa.modifiedOn) }}</bdi>
      </p>
      <ion-button (click)="commonService.copyToClipBoard(answer.innerText.trim())">
        {{ 'forms.buttons.copyText.label' | translate }}
      </ion-button>
    </app-informative-page>
  `,
  styles: `
    .velmo-card {
      padding: var(--velmo-space-4);
    }
    .velmo-card p:not(:last-child) {
      margin-block-end: var(--velmo-space-4);
    }
  `,
})
export class FatwaDetailsPage extends DetailsPage<FatwaArchiveRecord> {
  private readonly client = inject(FatwaArchiveClient);

  protected readonly commonService = inject(CommonService);
  protected readonly formatUaeDate = formatUaeDate;
  protected readonly emptyRecord = new FatwaArchiveRecord();

  protected loadRecord(fatwaId: string) {
    return this.client.getElectronicPublicationById(fatwaId);
  }
}

export const FatwaDetailsPageModule: Routes = [{ path: '', component: FatwaDetailsPage }];
