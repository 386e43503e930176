import { Component, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { Subscription } from 'rxjs';
import { PrayerTimeClient } from '../api/prayer-time';
import { dateText } from '../forms/dates';
import { HeaderWithBackarrowComponent } from '../shell/chrome/header-with-backarrow.component';
import { CommonService } from '../shell/common.service';
import { ChoiceTabsComponent } from './choice-tabs.component';
import { DateConverterComponent } from './date-converter/date-converter.component';
import { DayComponent } from './day/day.component';
import { DownloadHijriCalendarComponent } from './download-hijri-calendar/download-hijri-calendar.component';
import { EarlyHijriMonthsComponent } from './early-hijri-months/early-hijri-months.component';
import { MonthComponent } from './month/month.component';
import { OccasionsComponent } from './occasions/occasions.component';
import { RamadanScheduleComponent } from './ramadan-schedule/ramadan-schedule.component';

/** Prayer times and the Hijri calendar. Every entry begins with the first tab; only the chosen tab exists. */
@Component({
  selector: 'app-prayer-time',
  imports: [
    ChoiceTabsComponent,
    DateConverterComponent,
    DayComponent,
    DownloadHijriCalendarComponent,
    EarlyHijriMonthsComponent,
    HeaderWithBackarrowComponent,
    IonContent,
    IonHeader,
    MonthComponent,
    OccasionsComponent,
    RamadanScheduleComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header><app-header-with-backarrow [title]="'header.prayerTime.label' | translate" /></ion-header>
    <ion-content>
      <app-choice-tabs class="tabs" [scrollable]="true" [captions]="captions" [(index)]="tabIndex" />
      <div class="velmo-page">
        @switch (tabIndex()) {
          @case (0) {
            <app-day />
          }
          @case (1) {
            <app-month />
          }
          @case (2) {
            <app-ramadan-schedule />
          }
          @case (3) {
            <app-occasions />
          }
          @case (4) {
            <app-date-converter />
          }
          @case (5) {
            <app-early-hijri-months />
          }
          @case (6) {
            <app-download-hijri-calendar />
          }
        }
      </div>
    </ion-content>
  `,
  styles: `
    .tabs {
      position: sticky;
      inset-block-start: 0;
      z-index: 10;
      display: block;
    }
  `,
})
export class PrayerTimePage {
  private readonly client = inject(PrayerTimeClient);
  private readonly commonService = inject(CommonService);

  readonly captions = [
    'forms.labels.day',
    'forms.labels.month',
    'forms.labels.ramadanSchedule',
    'forms.labels.occasions',
    'forms.labels.dateConverter',
    'forms.labels.earlyHijriMonths',
    'forms.labels.openZerimLink',
  ];
  readonly tabIndex = signal(0);
  private conversion = Subscription.EMPTY;

  ionViewWillEnter() {
    this.tabIndex.set(0);
    this.convertDate();
  }

  ionViewWillLeave() {
    this.conversion.unsubscribe();
  }

  /** Stores today's Hijri date, with which the Hijri tabs begin. */
  private convertDate() {
    this.conversion = this.commonService
      .covered(this.client.converterGregorianDatesToHijriFromLink(dateText(new Date(), 'YYYY/MM/DD')))
      .subscribe({
        next: (answer) => answer?.hijriDate && this.commonService.setLocalStorage('hjriDate', answer.hijriDate),
        error: () => undefined,
      });
  }
}

export const PrayerTimePageModule: Routes = [{ path: '', component: PrayerTimePage }];
