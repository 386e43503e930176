import { Component, computed, inject, input, signal } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { formatUaeDate, parseDateTime } from '../api/core/uae-time';
import { LoadedDirective } from '../common/page/loaded.directive';
import { FilterComponent } from '../forms/filter.component';
import { TimetableTab } from './timetable-tab';

/** Timetable with one card for each day, and a hidden table for printing. */
@Component({
  selector: 'app-timetable',
  imports: [FilterComponent, IonButton, IonIcon, LoadedDirective, TranslatePipe],
  templateUrl: './timetable.component.html',
  styleUrl: './timetable.component.css',
})
export class TimetableComponent<T> {
  private readonly translate = inject(TranslateService);

  readonly tab = input.required<TimetableTab<T>>();

  /** Days of the timetable, or `undefined` until the first response. */
  protected readonly days = computed(() => {
    const tab = this.tab();
    const rows = tab.rows.value();
    if (rows === undefined) return undefined;
    return (rows ?? []).map((row, index) => {
      const dayNumber = index + 1;
      const date = tab.getGregorianDate(row, dayNumber);
      return {
        date: formatUaeDate(parseDateTime(date), 'YYYY/MM/DD'),
        name: tab.formatDateParts(date, { weekday: 'long', day: 'numeric', month: 'long' }),
        cells: tab.createTimetableCells(row, dayNumber),
      };
    });
  });
  /** Position of today in the timetable, or -1 if the timetable shows another month. */
  protected readonly todayIndex = computed(() => {
    const today = this.tab().today();
    return this.days()?.findIndex(({ date }) => date === today) ?? -1;
  });
  protected readonly showsPastDays = signal(false);
  /** Headings of the printed table. Every row has the same labels, also an empty one. */
  protected readonly columns = computed(() => this.tab().createTimetableCells({}, 1));
  protected readonly textDirection = computed(() => (this.translate.currentLang() === 'ar' ? 'rtl' : 'ltr'));
}
