import { DatePipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { calendarOutline, timeOutline } from 'ionicons/icons';
import { CommonService } from '../../shell/common.service';

/** The day and the time of something; without a day neither. */
@Component({
  selector: 'app-when',
  imports: [DatePipe, IonIcon],
  template: `
    @if (date(); as date) {
      @if (commonService.checkDateIfValid(date)) {
        <span><ion-icon name="calendar-outline" aria-hidden="true" />{{ date | date: 'dd/MM/yyyy' }}</span>
      }
      @if (time(); as time) {
        <span><ion-icon name="time-outline" aria-hidden="true" />{{ time }}</span>
      }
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
export class WhenComponent {
  protected readonly commonService = inject(CommonService);

  readonly date = input<Date>();
  readonly time = input<string>();

  constructor() {
    addIcons({ calendarOutline, timeOutline });
  }
}
