import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RatingService } from '../../common/rating/rating.service';
import { StarRatingComponent } from '../../common/rating/star-rating.component';

/** Star rating. Each tap on a star saves the rating in the back office. */
@Component({
  selector: 'app-rating-bar',
  imports: [StarRatingComponent, TranslatePipe],
  template: `
    {{ 'ramdan.labels.ratingDesc' | translate }}
    <app-star-rating
      [label]="('ramdan.labels.ratingDesc' | translate) + (subject() ? ': ' + subject() : '')"
      [rate]="rating()"
      (rated)="onRateChange($event)"
    />
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--velmo-space-3);
      align-items: center;
      justify-content: space-between;
      padding: var(--velmo-space-2) var(--velmo-space-4);
      border-block-start: 1px solid var(--velmo-line);
    }
  `,
})
export class RatingBarComponent {
  private readonly ratings = inject(RatingService);

  /** Name of the item that the user rates, for screen readers. */
  readonly subject = input<string>();
  readonly entityName = input<string>();
  readonly entityId = input<string>();
  readonly rating = signal(0);

  onRateChange(rating: number) {
    this.rating.set(rating);
    this.ratings.submitRating(rating, this.entityName(), this.entityId());
  }
}
