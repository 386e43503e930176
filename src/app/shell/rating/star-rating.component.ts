import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { star, starOutline } from 'ionicons/icons';

/** Five stars to choose from; they take the text's colour. */
@Component({
  selector: 'app-star-rating',
  imports: [IonIcon],
  template: `
    <div role="radiogroup" [attr.aria-label]="label()">
      @for (position of [1, 2, 3, 4, 5]; track position) {
        <button
          type="button"
          role="radio"
          [attr.aria-checked]="rate() === position"
          [attr.aria-label]="position"
          (click)="rated.emit(position)"
        >
          <ion-icon [name]="position <= rate() ? 'star' : 'star-outline'" aria-hidden="true" />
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

  constructor() {
    addIcons({ star, starOutline });
  }
}
