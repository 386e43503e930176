import { formatDate } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { finalize, Subscription } from 'rxjs';
import { PrayerTimeClient } from '../api/prayer-time';
import { HeaderWithBackarrowComponent } from '../shell/chrome/header-with-backarrow.component';
import { CommonService } from '../shell/common.service';
import { ChoiceTabsComponent } from './choice-tabs.component';
import { DayComponent } from './day/day.component';

/** Prayer times and the Hijri calendar. Every entry begins with the first tab; only the chosen tab exists. */
@Component({
  selector: 'app-prayer-time',
  imports: [ChoiceTabsComponent, DayComponent, HeaderWithBackarrowComponent, IonContent, IonHeader, TranslatePipe],
  template: `
    <ion-header><app-header-with-backarrow [title]="'header.prayerTime.label' | translate" /></ion-header>
    <ion-content>
      <app-choice-tabs class="tabs" [scrollable]="true" [captions]="captions" [(index)]="tabIndex" />
      <div class="velmo-page">
        @switch (tabIndex()) {
          @case (0) {
            <app-day />
          }
          @default {
            <p class="velmo-empty">قريبا / Coming Soon</p>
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
    this.commonService.showLoader = true;
    this.conversion = this.client
      .converterGregorianDatesToHijriFromLink(formatDate(new Date(), 'yyyy/MM/dd', 'en-US'))
      .pipe(finalize(() => (this.commonService.showLoader = false)))
      .subscribe({
        next: (answer) => answer?.hijriDate && this.commonService.setLocalStorage('hjriDate', answer.hijriDate),
        error: () => undefined,
      });
  }
}

export const PrayerTimePageModule: Routes = [{ path: '', component: PrayerTimePage }];
