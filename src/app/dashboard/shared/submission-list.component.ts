import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { RequestRowComponent } from './request-row.component';
import { needsUserAction, Submission } from './submission';

/** List of submitted requests or tickets. */
@Component({
  selector: 'app-submission-list',
  imports: [IonRouterLinkWithHref, RequestRowComponent, RouterLink, TranslatePipe],
  template: `
    @for (request of items(); track request.requestNumber) {
      <button
        type="button"
        class="velmo-request"
        [class.is-due]="needsUserAction(request)"
        (click)="opened.emit(request)"
      >
        <app-request-row [request]="request" />
      </button>
    } @empty {
      <p class="velmo-empty">{{ 'not-found.no-items' | translate }}</p>
    }
    @if (items() && allUrl()) {
      <a [routerLink]="allUrl()">{{ 'dashboard.ticketsAndServices.buttons.viewAll' | translate }}</a>
    }
  `,
  styles: `
    a {
      display: block;
      padding: var(--velmo-space-3);
      text-align: center;
    }
  `,
})
export class SubmissionListComponent<T extends Submission> {
  readonly items = input<readonly T[]>();
  /** URL of the page with all submissions, if this list shows only the latest ones. */
  readonly allUrl = input<string>();
  readonly opened = output<T>();
  protected readonly needsUserAction = needsUserAction;
}
