import { Component, input, linkedSignal, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

const STAR_COUNT = 5;

/** Rating input with five stars. The stars have the colour of the surrounding text. */
@Component({
  selector: 'app-star-rating',
  imports: [IonIcon],
  template: `
    <div #stars role="radiogroup" [attr.aria-label]="label()">
      @for (position of [1, 2, 3, 4, 5]; track position) {
        <button
          type="button"
          role="radio"
          [tabIndex]="position === focusedStar() ? 0 : -1"
          [attr.aria-checked]="rate() === position"
          [attr.aria-label]="position"
          (focus)="focusedStar.set(position)"
          (keydown)="onKeydown($event, stars)"
          (click)="rated.emit(position)"
        >
          @if (position <= rate()) {
            <ion-icon name="star" aria-hidden="true" />
          } @else {
            <ion-icon name="star-outline" aria-hidden="true" />
          }
        </button>
      }
    </div>
  `,
  styles: `
    div {
      display: grid;
      grid-template-columns: repeat(5, minmax(var(--velmo-touch), 56px));
    }
    button {
      height: 56px;
      padding: 0;
      border: 0;
      background: none;
      color: inherit;
    }
    ion-icon {
      font-size: 40px;
    }
  `,
})
export class StarRatingComponent {
  readonly label = input.required<string>();
  readonly rate = input(0);
  readonly rated = output<number>();

  /** The star that receives the focus when the user presses the Tab key. */
  protected readonly focusedStar = linkedSignal(() => this.rate() || 1);

  /**
   * Moves the focus with the arrow keys. Does not select the focused star, because some pages submit the rating on
   * selection.
   */
  protected onKeydown(event: KeyboardEvent, stars: HTMLElement) {
    if (!event.key.startsWith('Arrow')) return;
    event.preventDefault();
    const isRightToLeft = getComputedStyle(stars).direction === 'rtl';
    const forwardKey = isRightToLeft ? 'ArrowLeft' : 'ArrowRight';
    const isForward = event.key === 'ArrowDown' || event.key === forwardKey;
    const step = isForward ? 1 : -1;
    const currentIndex = this.focusedStar() - 1;
    // After the last star, the focus moves to the first one, and the other way round.
    const nextIndex = (currentIndex + step + STAR_COUNT) % STAR_COUNT;
    (stars.children[nextIndex] as HTMLElement).focus();
  }
}
