/*
 * Hosts seven tabs and loads the data that they share. The list of cities reaches the day, month
 * and Ramadan tabs as an input, so these appear only once it is loaded, while the other tabs don't
 * wait for it. Today's official Hijri date takes another path: it goes into storage, where the
 * tabs read it through `getOfficialHijriToday`. Only the selected tab exists at a time, so a
 * change of tab creates its component anew.
 */
import { Component, inject, signal, viewChild } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, map, tap } from 'rxjs';
import { PrayerTimeClient } from '../api/prayer-time';
import { OptionItem } from '../api/shared';
import { HeaderWithBackarrowComponent } from '../common/chrome/header-with-backarrow.component';
import { DataPage } from '../common/page/data-page';
import { LoadedDirective } from '../common/page/loaded.directive';
import { ChoiceTabsComponent } from './choice-tabs.component';
import { DateConverterComponent } from './date-converter/date-converter.component';
import { DayComponent } from './day/day.component';
import { DownloadHijriCalendarComponent } from './download-hijri-calendar/download-hijri-calendar.component';
import { EarlyHijriMonthsComponent } from './early-hijri-months/early-hijri-months.component';
import { getGregorianToday, storeOfficialHijriToday } from './hijri-today';
import { MonthComponent } from './month/month.component';
import { OccasionsComponent } from './occasions/occasions.component';
import { EMIRATES_ID } from './prayer-times-tab';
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
    LoadedDirective,
    MonthComponent,
    OccasionsComponent,
    RamadanScheduleComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header><app-header-with-backarrow [title]="'header.prayerTime.label' | translate" /></ion-header>
    <ion-content>
      <app-choice-tabs
        class="tabs"
        [scrollable]="true"
        [labels]="labels"
        [index]="tabIndex()"
        (indexChange)="showTab($event)"
      />
      <div class="velmo-page">
        @switch (tabIndex()) {
          @case (0) {
            <app-day *appLoaded="cities; let cities" [cities]="cities ?? []" />
          }
          @case (1) {
            <app-month *appLoaded="cities; let cities" [cities]="cities ?? []" />
          }
          @case (2) {
            <app-ramadan-schedule *appLoaded="cities; let cities" [cities]="cities ?? []" />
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

  /**
   * The position of each label is the number of its case in the template, so a new or moved label
   * needs the same change there.
   */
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
  /**
   * Available only after the view has been created, so `showTab` must not run in the constructor.
   */
  private readonly content = viewChild.required(IonContent);

  /**
   * An empty or missing list never passes the filter. The tabs with prayer times take the first
   * city as their default and read its value, which needs at least one entry.
   */
  readonly cities = this.createLoader(() =>
    this.client.getAllCitiesFromLink(EMIRATES_ID, this.translate.getCurrentLang()).pipe(
      map((cities) => (cities ?? []).map(({ value, text }) => new OptionItem({ value, label: text }))),
      filter((cities) => cities.length > 0),
    ),
  );
  /** Today's Hijri date according to the back office. */
  private readonly hijriToday = this.createLoader(() =>
    this.client.converterGregorianDatesToHijriFromLink(getGregorianToday()).pipe(
      tap((response) => {
        // The response matters only for this side effect, as the page doesn't show it. Without a
        // date in the response, the stored one stays, and it counts only on the day it was stored.
        if (response?.hijriDate) storeOfficialHijriToday(response.hijriDate);
      }),
    ),
  );

  /**
   * Ionic can keep a page alive after the user leaves it, so each entry selects the first tab
   * again before the base class does its part.
   */
  override ionViewWillEnter() {
    this.showTab(0);
    super.ionViewWillEnter();
  }

  /**
   * Neither request waits for the other. A tab that needs the Hijri date before the response
   * arrives uses the date stored today or the calculated one.
   */
  protected loadPageData() {
    this.cities.load();
    this.hijriToday.load();
  }

  /**
   * The tabs share one scroll area, so a new tab would otherwise open at the scroll position of
   * the previous one.
   */
  protected showTab(tabIndex: number) {
    this.tabIndex.set(tabIndex);
    this.content().scrollToTop();
  }
}

/**
 * An array of routes despite its name. The empty path puts the page directly at the address of the
 * parent route.
 */
export const PrayerTimePageModule: Routes = [{ path: '', component: PrayerTimePage }];
