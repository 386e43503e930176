import { Component, ElementRef, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { PrayerTimeClient } from '../api/prayer-time';
import { HeaderWithBackarrowComponent } from '../common/chrome/header-with-backarrow.component';
import { DataPage } from '../common/page/data-page';
import { ChoiceTabsComponent } from './choice-tabs.component';
import { DateConverterComponent } from './date-converter/date-converter.component';
import { DayComponent } from './day/day.component';
import { DownloadHijriCalendarComponent } from './download-hijri-calendar/download-hijri-calendar.component';
import { EarlyHijriMonthsComponent } from './early-hijri-months/early-hijri-months.component';
import { getGregorianToday, storeHijriDate } from './hijri-today';
import { MonthComponent } from './month/month.component';
import { OccasionsComponent } from './occasions/occasions.component';
import { RamadanScheduleComponent } from './ramadan-schedule/ramadan-schedule.component';

/** Page with the prayer times and the Hijri calendar. */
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
    <ion-content #content>
      <app-choice-tabs
        class="tabs"
        [scrollable]="true"
        [labels]="labels"
        [(index)]="tabIndex"
        (indexChange)="content.scrollToTop()"
      />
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
      display: block;
    }
    @media (min-height: 301px) {
      .tabs {
        position: sticky;
        inset-block-start: 0;
        z-index: 10;
      }
      /* Keeps elements that are scrolled into view below the tab bar. */
      ion-content::part(scroll) {
        scroll-padding-block-start: var(--velmo-touch);
      }
    }
  `,
})
export class PrayerTimePage extends DataPage {
  private readonly client = inject(PrayerTimeClient);

  readonly labels = [
    'forms.labels.day',
    'forms.labels.month',
    'forms.labels.ramadanSchedule',
    'forms.labels.occasions',
    'forms.labels.dateConverter',
    'forms.labels.earlyHijriMonths',
    'forms.labels.openZerimLink',
  ];
  readonly tabIndex = signal(0);
  private readonly element: Element = inject(ElementRef).nativeElement;
  /** Loads today's Hijri date from the back office and stores it for the tabs with Hijri dates. */
  private readonly conversion = this.createLoader(() => {
    const today = getGregorianToday();
    return this.client.converterGregorianDatesToHijriFromLink(today).pipe(
      tap((response) => {
        if (response?.hijriDate) storeHijriDate(response.hijriDate, today);
      }),
    );
  });

  protected loadPageData() {
    const isFirstTab = this.tabIndex() === 0;
    if (!isFirstTab) this.element.querySelector('ion-content')?.scrollToTop();
    this.tabIndex.set(0);
    this.conversion.load();
  }

  protected override onLanguageChange() {
    // Does nothing, because the visible tab reloads its own data.
  }

  /** Reloads today's Hijri date, because the department may have announced a new month. */
  protected override refreshPageData() {
    this.conversion.load();
  }
}

export const PrayerTimePageModule: Routes = [{ path: '', component: PrayerTimePage }];
