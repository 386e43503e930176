/*
 * Arranges the header, title and form block around one page object, which supplies their texts and
 * state and is handed on to the block, whose comment element describes the title only while the
 * page has a review comment.
 */
import { Component, input } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { FormTitleComponent } from '../../common/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { RequestFormBlockComponent } from './request-form-block.component';
import type { RequestPage } from './request-page';

/** Page with a header, a title and a request form. Projected content appears below the form fields. */
@Component({
  selector: 'app-request-form',
  imports: [
    FormTitleComponent,
    HeaderWithBackarrowComponent,
    IonContent,
    IonHeader,
    RequestFormBlockComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="page().getHeaderKey() | translate" />
    </ion-header>
    <ion-content>
      <app-form-title
        [formTitle]="page().title() | translate"
        [describedBy]="page().getReviewComment() ? block.commentId : undefined"
      />
      <app-request-form-block #block [page]="page()"><ng-content /></app-request-form-block>
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class RequestFormComponent {
  /**
   * Required, because the template calls methods of the page on the first render without a null
   * check.
   */
  readonly page = input.required<RequestPage>();
}
