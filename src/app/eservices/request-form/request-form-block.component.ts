import { Component, ElementRef, inject, input } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { FactsComponent } from '../../common/page/facts.component';
import { LoadFailureComponent } from '../../common/page/loaded.directive';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';
import { SkeletonLoaderComponent } from '../../common/page/skeleton-loader.component';
import { FormFieldsModule } from '../../forms/form-fields.module';
import type { RequestPage } from './request-page';

/** Number of created forms. Makes the element IDs unique, because several pages can be in the document. */
let formCount = 0;

/** Request form without a page header, so that other pages can contain it. */
@Component({
  selector: 'app-request-form-block',
  imports: [
    FactsComponent,
    FormFieldsModule,
    IonButton,
    IonIcon,
    LoadFailureComponent,
    HtmlTextDirective,
    SkeletonLoaderComponent,
    TranslatePipe,
  ],
  template: `
    @let page = this.page();
    @if (page.phase() === 'loading') {
      <app-skeleton-loader type="form-with-banner" />
    } @else if (page.phase() === 'failed') {
      <app-load-failure (retry)="page.refreshPageData()" />
    } @else {
      <!-- Without autocomplete="off", Firefox stores the values that the user submits. -->
      <form
        class="velmo-page"
        autocomplete="off"
        [attr.tabindex]="page.mode() === 'preview' ? 0 : null"
        [attr.aria-label]="page.mode() === 'preview' ? (page.title() | translate) : null"
        [formGroup]="page.form()"
        (ngSubmit)="page.submit()"
        (keydown.enter)="page.addRowOnEnter($event)"
        (input)="ignoreInputOfPermitSearch($event)"
      >
        @if (page.getReviewComment(); as comment) {
          <!-- The page title references this text with aria-describedby, because keyboard users cannot focus it. -->
          <p class="velmo-notice is-error" role="alert" [id]="commentId">
            <ion-icon name="alert-circle" aria-hidden="true" /><span [appOutsideText]="comment"></span>
          </p>
        }
        @if (page.submittedRequest(); as request) {
          <app-facts class="velmo-card" [record]="request" [facts]="page.facts" />
        }
        <app-form
          [form]="page.form()"
          [fields]="page.fields()"
          [model]="page.model()"
          [state]="page.state()"
          (fieldChange)="page.storeInput($event.key, $event.value)"
        />
        <ng-content />
        @if (page.termsAndConditions.texts().length) {
          <p class="terms">
            {{ 'forms.labels.termsGenericLabel' | translate }}
            <button type="button" class="velmo-words" (click)="page.termsAndConditions.openTermsModal()">
              {{ 'forms.buttons.viewTerms.label' | translate }}</button>.
          </p>
        }
        @if (page.config.hasDisclaimer && page.mode() !== 'preview') {
          <p class="velmo-notice" role="note">
            <ion-icon name="information-circle" aria-hidden="true" />
            <span [innerHTML]="'forms.notes.departmentIsNotResponsibleForAnyIncorrectInformation' | translate"></span>
          </p>
        }
        @if (page.showsMissingFields() && page.form().invalid) {
          <p class="velmo-notice is-error" role="alert">
            <ion-icon name="alert-circle" aria-hidden="true" />
            <span>{{ 'forms.validations.formMissingFields' | translate }}</span>
          </p>
        }
        @if (page.hasSubmitButton()) {
          <ion-button type="submit" expand="block">
            {{ (page.phase() === 'search' ? page.searchLabel : 'forms.buttons.submit.label') | translate }}
          </ion-button>
        }
        @if (page.hasCancelButton()) {
          <ion-button fill="clear" class="velmo-leave" (click)="page.goBack()">
            {{ 'forms.buttons.cancel.label' | translate }}
          </ion-button>
        }
      </form>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    app-facts {
      margin-block-end: var(--velmo-space-5);
    }
    .terms {
      margin-block: var(--velmo-space-4);
    }
    .terms button {
      padding-inline: 0;
      border: 0;
      background: none;
      color: var(--velmo-link);
      font: inherit;
      text-decoration: underline;
    }
  `,
})
export class RequestFormBlockComponent {
  readonly page = input.required<RequestPage>();
  readonly commentId = `comment-${formCount++}`;

  constructor() {
    // Runs before the validation, because a visitor who must sign in should not see validation errors.
    const onSubmit = (event: Event) => {
      if (!this.page().needsSignIn()) return;
      event.preventDefault();
      event.stopPropagation();
      this.page().askToSignIn();
    };
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.addEventListener('submit', onSubmit, { capture: true });
  }

  /** Hides the event from the page, because a typed permit number does not count as an unsaved change. */
  protected ignoreInputOfPermitSearch(event: Event) {
    if (this.page().phase() === 'search') event.stopPropagation();
  }
}
