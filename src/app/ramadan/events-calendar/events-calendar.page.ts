import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonIcon, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { toUaeNoon } from '../../api/core/uae-time';
import { RamadanEventsClient, RamadanEventsRecord } from '../../api/ramadan-events';
import { PlainTextDirective } from '../../common/page/plain-text.directive';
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
    PlainTextDirective,
    RamadanPageComponent,
    RamadanPagerComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './events-calendar.page.html',
  styleUrl: './events-calendar.page.css',
})
export class EventsCalendarPage extends RamadanListPage<RamadanEventsRecord, [eventDate: Date]> {
  private readonly client = inject(RamadanEventsClient);

  protected readonly formatUnpaddedDate = formatUnpaddedDate;
  readonly today = signal(toUaeNoon(new Date()), { equal: (date, otherDate) => +date === +otherDate });
  /** The selected date. On a new day, the calendar selects the new date. */
  readonly selectedDate = linkedSignal(() => this.today());
  readonly rows = this.createPagedLoader(
    (pageIndex, pageSize, eventDate: Date) => this.client.getEventByCategoryAndDate({ eventDate, pageIndex, pageSize }),
    4,
  );

  /** Events that start on the selected day. The response also contains events that have started earlier. */
  readonly events = computed(() =>
    this.rows.items()?.filter(({ eventDate }) => eventDate && +toUaeNoon(eventDate) === +this.selectedDate()),
  );

  protected override loadPageData() {
    this.today.set(toUaeNoon(new Date()));
    super.loadPageData();
  }

  protected override refreshPageData() {
    this.loadPageData();
  }

  protected loadListPage(pageIndex: number) {
    return this.rows.load(pageIndex, this.selectedDate());
  }

  onCurrentDateChanged(date: Date) {
    this.selectedDate.set(date);
    this.loadListPage(1);
  }
}

export const EventsCalendarPageModule: Routes = [{ path: '', component: EventsCalendarPage }];
