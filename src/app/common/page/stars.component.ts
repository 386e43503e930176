/*
 * Rounds the rating to whole stars and uses that number for both the icons and the spoken label,
 * so that the two agree.
 */
import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** Displays an average rating as five stars. */
@Component({
  selector: 'app-stars',
  imports: [IonIcon],
  template: `
    <span role="img" [attr.aria-label]="label() + ' ' + filled() + ' / 5'">
      @for (position of [1, 2, 3, 4, 5]; track position) {
        <ion-icon aria-hidden="true" [name]="position <= filled() ? 'star' : 'star-outline'" />
      }
    </span>
  `,
  styles: `
    span {
      color: var(--velmo-link);
      white-space: nowrap;
      font-size: 20px;
      pointer-events: none; /* A tap on the stars must reach the card below them, which may be a link. */
    }
  `,
})
export class StarsComponent {
  readonly label = input.required<string>();
  readonly value = input<string | number | undefined>();

  /**
   * There are no half stars: "3.4" fills three and 3.5 fills four. A missing value counts as 0 and
   * leaves all five empty.
   */
  protected readonly filled = computed(() => Math.round(Number(this.value() ?? 0)));
}
