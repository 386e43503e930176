import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { formatUaeDate } from '../../api/core/uae-time';
import { RamadanEventsClient, RamadanEventsRecord } from '../../api/ramadan-events';
import { toWebUrl } from '../../common/web-urls';
import { CommonService } from '../../common/common.service';
import { withNonBreakingSpaces } from '../../common/hijri-names';
import { DataPage, skipEmptyResponse } from '../../common/page/data-page';
import { MapComponent } from '../../device/maps/map.component';
import { toPosition } from '../../device/position.service';
import { CoverComponent } from '../frame/cover.component';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { PlainTextDirective } from '../../common/page/plain-text.directive';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page with the details of a Ramadan event. */
@Component({
  selector: 'app-event-details',
  imports: [
    CoverComponent,
    IonButton,
    IonIcon,
    MapComponent,
    PlainTextDirective,
    RamadanPageComponent,
    TranslatePipe,
    HtmlTextDirective,
  ],
  templateUrl: './event-details.page.html',
  styleUrl: './event-details.page.css',
})
export class EventDetailsPage extends DataPage {
  private readonly client = inject(RamadanEventsClient);
  protected readonly commonService = inject(CommonService);
  protected readonly toWebUrl = toWebUrl;
  private readonly id: string = inject(ActivatedRoute).snapshot.params['id'];

  readonly eventDetails = this.createLoader(() => this.client.getEventById(this.id).pipe(skipEmptyResponse()));

  readonly position = computed(() => {
    const event = this.eventDetails.value();
    return toPosition(event?.latitude, event?.longitude);
  });

  /** Date, lecturer, type and location of the event. */
  readonly rows = computed(() => {
    const event = this.eventDetails.value() ?? new RamadanEventsRecord();
    const dateLines = [formatDateAndTime(event), withNonBreakingSpaces(event.hijriDate)].filter(Boolean);
    return [
      { icon: 'calendar-outline', label: 'date', lines: dateLines.length ? dateLines : undefined },
      { icon: 'person-outline', label: 'lacturer', lines: event.lecturer && [event.lecturer.label] },
      { icon: 'pricetag-outline', label: 'type', lines: event.subType && [event.subType.label] },
      {
        icon: 'location-outline',
        label: 'location',
        lines: event.eventLocation && [event.eventLocation],
        copy: toWebUrl(event.eventLink) ?? event.eventLocation,
      },
    ];
  });

  protected readonly mapClicked = () =>
    void this.commonService.openInAppBrowserInSystem(this.eventDetails.value()?.eventLink);

  protected loadPageData() {
    this.eventDetails.load();
  }
}

function formatDateAndTime({ eventDate, eventTime }: RamadanEventsRecord): string | undefined {
  // For example, the time of a daily event is "Every day before the Maghrib prayer".
  if (!eventDate) return eventTime;
  if (!eventTime) return formatUaeDate(eventDate);
  return `${formatUaeDate(eventDate)} - ${eventTime}`;
}

export const EventDetailsPageModule: Routes = [{ path: '', component: EventDetailsPage }];
