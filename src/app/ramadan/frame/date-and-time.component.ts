import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { formatUaeDate } from '../../api/core/uae-time';
import { PlainTextDirective } from '../../common/page/plain-text.directive';

/** Shows a date and a time, or only one of them if the other is missing. */
@Component({
  selector: 'app-when',
  imports: [IonIcon, PlainTextDirective],
  template: `
    @if (date(); as date) {
      <span><ion-icon name="calendar-outline" aria-hidden="true" />{{ formatUaeDate(date) }}</span>
    }
    @if (time(); as time) {
      <span>
        <ion-icon name="time-outline" aria-hidden="true" />
        <bdi [appPlainText]="time"></bdi>
      </span>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--velmo-space-4);
    }
    span {
      display: inline-flex;
      gap: var(--velmo-space-1);
      align-items: center;
    }
  `,
})
export class DateAndTimeComponent {
  readonly date = input<Date>();
  readonly time = input<string>();
  protected readonly formatUaeDate = formatUaeDate;
}
