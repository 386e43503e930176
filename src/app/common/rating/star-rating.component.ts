import { Component, input, linkedSignal, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** Five stars to choose from; they take the text's colour. */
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

  /** The star that has the focus, or gets it next. */
  protected readonly focusedStar = linkedSignal(() => this.rate() || 1);

  /** The arrow keys lead from star to star; pages send a star at once, so that choosing it takes a key of its own. */
  protected onKeydown(event: KeyboardEvent, stars: HTMLElement) {
    const forward = getComputedStyle(stars).direction === 'rtl' ? 'ArrowLeft' : 'ArrowRight';
    if (!event.key.startsWith('Arrow')) return;
    event.preventDefault();
    const step = [forward, 'ArrowDown'].includes(event.key) ? 1 : -1;
    const next = (this.focusedStar() - 1 + step) % 5;
    ([...stars.children].at(next) as HTMLElement).focus();
  }
}
