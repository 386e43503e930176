/*
 * Renders one media record as a card that links to its details page by id. The cover appears only
 * if the record has a photo entry, and the time is passed on only together with a date.
 */
import { Component, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular';
import { MediaRecord } from '../../api/media';
import { CoverComponent } from '../frame/cover.component';
import { DateAndTimeComponent } from '../frame/date-and-time.component';

@Component({
  selector: 'app-media-card',
  imports: [CoverComponent, IonRouterLinkWithHref, RouterLink, DateAndTimeComponent],
  template: `
    @let media = item();
    <a class="velmo-card" [routerLink]="['/ramadan/media-details', media.id]">
      @if (media.documents?.['photo']; as photos) {
        <app-cover [files]="photos" [isVideo]="isVideo()" />
      }
      <div>
        <span class="velmo-card-title">{{ media.name }}</span>
        <app-when [date]="media.date" [time]="media.date && media.time" />
      </div>
    </a>
  `,
  styles: `
    div {
      padding: var(--velmo-space-4);
    }
  `,
})
export class MediaCardComponent {
  /**
   * Required, so Angular reports an error if a parent leaves it out.
   */
  readonly item = input.required<MediaRecord>();
  /**
   * Set by the parent, because the card does not look at the record's own type.
   */
  readonly isVideo = input(false);
}
