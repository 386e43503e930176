import { Component, computed, inject, signal } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonIcon, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { toUaeNoon } from '../../api/core/uae-time';
import { RamadanEventsClient, RamadanEventsRecord } from '../../api/ramadan-events';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { RamadanListPage } from '../frame/ramadan-list-page';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { RamadanPagerComponent } from '../frame/ramadan-pager.component';
import { formatUnpaddedDate, MonthViewComponent } from './month.component';

/** Page with a calendar that shows the events of the selected day. */
@Component({
  selector: 'app-events-calendar',
  imports: [
    IonIcon,
    IonRouterLinkWithHref,
    LoadedDirective,
    MonthViewComponent,
    RamadanPageComponent,
    RamadanPagerComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './events-calendar.page.html',
  styleUrl: './events-calendar.page.css',
})
export class EventsCalendarPage extends RamadanListPage<RamadanEventsRecord> {
  private readonly client = inject(RamadanEventsClient);

  override readonly pageSize = 4;
  protected readonly formatUnpaddedDate = formatUnpaddedDate;
  readonly today = signal(toUaeNoon(new Date()));
  readonly selectedDate = signal(this.today());
  /** Language of the loaded events. */
  private loadedLanguage?: string | null;

  /** Events that start on the selected day. The response also contains events that have started earlier. */
  readonly events = computed(() =>
    this.rows.items()?.filter(({ eventDate }) => eventDate && +toUaeNoon(eventDate) === +this.selectedDate()),
  );

  /** Loads the events only if the language or the current day has changed since they last loaded. */
  protected override loadPageData() {
    const language = this.translate.getCurrentLang();
    const previousToday = this.today();
    const today = toUaeNoon(new Date());
    const isNewDay = +today !== +previousToday;
    const isNewLanguage = language !== this.loadedLanguage;
    if (!isNewDay && !isNewLanguage) return;
    this.loadedLanguage = language;
    this.today.set(today);
    const mustSelectNewDay = isNewDay && +this.selectedDate() === +previousToday;
    // Selecting a day also loads its events.
    if (mustSelectNewDay) this.onCurrentDateChanged(today);
    else super.loadPageData();
  }

  protected loadListEntries(pageIndex: number) {
    return this.client.getEventByCategoryAndDate({
      eventDate: this.selectedDate(),
      pageIndex,
      pageSize: this.pageSize,
    });
  }

  onCurrentDateChanged(date: Date) {
    const hasChanged = +date !== +this.selectedDate();
    if (hasChanged) this.rows.clear();
    this.selectedDate.set(date);
    this.onPaginationChange(1);
  }
}

export const EventsCalendarPageModule: Routes = [{ path: '', component: EventsCalendarPage }];
