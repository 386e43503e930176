/*
 * Renders one event as a link to its details, with a rating bar below. The rating bar stands
 * outside the link, so a tap on a star does not open the event. It receives the event id together
 * with an entity name, which tell what is being rated.
 */
import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular';
import { RamadanEventsRecord } from '../../api/ramadan-events';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';
import { CoverComponent } from '../frame/cover.component';
import { RatingBarComponent } from '../frame/rating-bar.component';
import { DateAndTimeComponent } from '../frame/date-and-time.component';

/** Card with a summary of an event and a star rating. */
@Component({
  selector: 'app-listing-card',
  imports: [
    CoverComponent,
    HtmlTextDirective,
    IonRouterLinkWithHref,
    RatingBarComponent,
    RouterLink,
    DateAndTimeComponent,
  ],
  template: `
    @let event = item();
    <a [routerLink]="['/ramadan/event-details', event.id]">
      <app-cover [files]="event.documents?.['eventphoto']" />
      <div>
        <h2>{{ event.eventTitle }}</h2>
        <app-when [date]="event.eventDate" [time]="event.eventTime" />
        <p [appOutsideText]="event.eventDetails"></p>
      </div>
    </a>
    <app-rating-bar entityName="qz_event" [entityId]="event.id" [subject]="event.eventTitle" />
  `,
  styles: `
    a {
      display: block;
      color: inherit;
      text-decoration: none;
    }
    div {
      display: grid;
      gap: var(--velmo-space-2);
      padding: var(--velmo-space-4);
    }
    h2 {
      font-size: var(--velmo-text-lg);
    }
  `,
})
export class ListingCardComponent {
  /**
   * Must be bound by the parent, as Angular throws when a required input is read without a value.
   * The photo is optional: without documents the cover receives undefined.
   */
  readonly item = input.required<RamadanEventsRecord>();
}
