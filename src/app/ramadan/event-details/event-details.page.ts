import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { dateText } from '../../api/core/clock';
import { RamadanEventsClient, RamadanEventsRecord } from '../../api/ramadan-events';
import { addressOf } from '../../common/addresses';
import { CommonService } from '../../common/common.service';
import { unbroken } from '../../common/hijri-names';
import { answered, DataPage } from '../../common/page/data-page';
import { MapComponent } from '../../device/maps/map.component';
import { positionAt } from '../../device/position.service';
import { CoverComponent } from '../frame/cover.component';
import { RamadanPageComponent } from '../frame/ramadan-page.component';

/** One event of Ramadan. */
@Component({
  selector: 'app-event-details',
  imports: [CoverComponent, IonButton, IonIcon, MapComponent, RamadanPageComponent, TranslatePipe],
  templateUrl: './event-details.page.html',
  styleUrl: './event-details.page.css',
})
export class EventDetailsPage extends DataPage {
  private readonly client = inject(RamadanEventsClient);
  protected readonly commonService = inject(CommonService);
  protected readonly addressOf = addressOf;
  private readonly id: string = inject(ActivatedRoute).snapshot.params['id'];

  readonly eventDetails = this.loads(() => this.client.getEventById(this.id).pipe(answered()));

  readonly place = computed(() => {
    const event = this.eventDetails.answer();
    return positionAt(event?.latitude, event?.longitude);
  });

  /** What the event says about itself, line by line. */
  readonly rows = computed(() => {
    const event = this.eventDetails.answer() ?? new RamadanEventsRecord();
    const { eventDate, eventTime, hijriDate } = event;
    const day =
      eventDate && [dateText(eventDate), eventTime && `\u2068${unbroken(eventTime)}\u2069`].filter(Boolean).join(' - ');
    return [
      { icon: 'calendar-outline', label: 'date', lines: hijriDate && [day, unbroken(hijriDate)] },
      { icon: 'person-outline', label: 'lacturer', lines: event.lecturer && [event.lecturer.label] },
      { icon: 'pricetag-outline', label: 'type', lines: event.subType && [event.subType.label] },
      {
        icon: 'location-outline',
        label: 'location',
        lines: event.eventLocation && [event.eventLocation],
        copy: addressOf(event.eventLink) ?? event.eventLocation,
      },
    ];
  });

  protected readonly mapClicked = () =>
    void this.commonService.openInAppBrowserInSystem(this.eventDetails.answer()?.eventLink);

  protected load() {
    this.eventDetails.ask();
  }
}

export const EventDetailsPageModule: Routes = [{ path: '', component: EventDetailsPage }];
