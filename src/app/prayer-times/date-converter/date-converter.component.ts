import { Component, signal } from '@angular/core';
import { ChoiceTabsComponent } from '../choice-tabs.component';
import { FromGregorianToHijriComponent } from './from-gregorian-to-hijri.component';
import { FromHijriToGregorianComponent } from './from-hijri-to-gregorian.component';

/** Converts dates between the Gregorian and the Hijri calendar. */
@Component({
  selector: 'app-date-converter',
  imports: [ChoiceTabsComponent, FromGregorianToHijriComponent, FromHijriToGregorianComponent],
  template: `
    <app-choice-tabs class="velmo-card" [labels]="labels" [(index)]="index" />
    @if (index() === 0) {
      <app-from-hijri-to-gregorian />
    } @else {
      <app-from-gregorian-to-hijri />
    }
  `,
})
export class DateConverterComponent {
  // The names of these translation keys are swapped: each text describes the opposite direction.
  readonly labels = ['prayerTime.gregorianToHijriDateConversion', 'prayerTime.hijriToGregorianDateConversion'];
  readonly index = signal(0);
}
