import { Directive, inject } from '@angular/core';
import { defer, Observable, of } from 'rxjs';
import {
  EstablishReligiousActivityClient,
  EstablishReligiousActivityFilter,
} from '../../api/establish-religious-activity';
import { OptionItem } from '../../api/shared';
import { valueOf } from '../../forms/choice-lists.service';
import { booking, MOSQUE } from './event-fields';
import { followRegion } from './follow-region';
import { StoredRequest } from './request-declaration';
import { RequestPage } from './request-page';

/** A page that asks for a permit to hold an event. */
@Directive()
export abstract class EventPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  private readonly activities = inject(EstablishReligiousActivityClient);

  constructor() {
    super();
    const place = { key: 'activityPlace', choice: MOSQUE };
    followRegion(this, { region: 'region', mosque: 'mosqueNameNumber', place, all: () => this.everyMosque() });
  }

  /** The mosques that are offered until a region is chosen. */
  protected everyMosque(): Observable<OptionItem[] | null> {
    return of(null);
  }

  override header() {
    return this.mode() === 'preview' ? 'forms.headers.viewRequest' : super.header();
  }

  /** Tells whether the mosque is free on the days and at the times that have been chosen so far. */
  protected async checkMosque() {
    const event = this.bodyOf(this.model());
    event['activityDays'] = valueOf(event['activityDays']);
    const asked = Object.fromEntries(booking.map((key) => [key, event[key] ?? null]));
    if (Object.values(asked).every((value) => value === null)) return;
    const id = this.mode() === 'modify' ? event['id'] : null;
    const question = defer(() =>
      this.activities.mosqueAvailabity(new EstablishReligiousActivityFilter({ ...asked, id })),
    );
    const answer = await this.ask(this.commonService.covered(question));
    const texts = 'forms.notifications.submit';
    if (answer === undefined) return this.commonService.tellFailure();
    if (answer?.mosqueIsAvailable) this.dialogs.error(`${texts}.errorMessageDetailsBookingError`);
    else this.dialogs.message(`${texts}.successMosqueAvailableTitle`, `${texts}.successMosqueAvailableDetails`);
  }
}
