import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { interval, map } from 'rxjs';
import { dateText, readMoment } from '../api/core/clock';
import { LoadedDirective } from '../common/page/loaded.directive';
import { todayText } from '../forms/dates';
import { FilterComponent } from '../forms/filter.component';
import { TimetableTab } from './timetable-tab';

/**
 * A card for each day of a tab, from today on until somebody asks for the days before, and the same as a plain table,
 * which only the printer sees.
 */
@Component({
  selector: 'app-timetable',
  imports: [FilterComponent, IonButton, IonIcon, LoadedDirective, TranslatePipe],
  templateUrl: './timetable.component.html',
  styleUrl: './timetable.component.css',
})
export class TimetableComponent<T> {
  private readonly translate = inject(TranslateService);

  readonly tab = input.required<TimetableTab<T>>();

  /** Nothing before the first answer. */
  protected readonly days = computed(() => {
    const tab = this.tab();
    const answer = tab.rows.answer();
    return answer === undefined
      ? undefined
      : (answer ?? []).map((row, index) => ({
          date: dateText(readMoment(tab.dateOf(row))),
          name: tab.write(tab.dateOf(row), { weekday: 'long', day: 'numeric', month: 'long' }),
          cells: tab.cells(row, index + 1),
        }));
  });
  /** Moves on at midnight. */
  private readonly date = toSignal(interval(1000).pipe(map(() => todayText())), { initialValue: todayText() });
  /** Where today stands; -1 in another month. */
  protected readonly today = computed(() => this.days()?.findIndex(({ date }) => date === this.date()) ?? -1);
  /** Whether the days before today are shown. */
  protected readonly isWhole = signal(false);
  protected readonly columns = computed(() => this.tab().cells({}, 1));
  protected readonly direction = computed(() => (this.translate.currentLang() === 'ar' ? 'rtl' : 'ltr'));
}
