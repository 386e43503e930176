import { Directive, inject } from '@angular/core';
import { defer, Observable, of } from 'rxjs';
import {
  EstablishReligiousActivityClient,
  EstablishReligiousActivityFilter,
} from '../../api/establish-religious-activity';
import { OptionItem } from '../../api/shared';
import { getOptionValue } from '../../forms/option-lists.service';
import { availabilityFields, MOSQUE } from './event-fields';
import { filterMosquesByRegion } from './filter-mosques-by-region';
import { StoredRequest } from './request-config';
import { RequestPage } from './request-page';

/** A page that asks for a permit to hold an event. */
@Directive()
export abstract class EventPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  private readonly activityClient = inject(EstablishReligiousActivityClient);

  constructor() {
    super();
    const enabledBy = { key: 'activityPlace', option: MOSQUE };
    filterMosquesByRegion(this, {
      region: 'region',
      mosque: 'mosqueNameNumber',
      enabledBy,
      loadAllMosques: () => this.loadAllMosques(),
    });
  }

  /** The mosques that are offered until a region is chosen. */
  protected loadAllMosques(): Observable<OptionItem[] | null> {
    return of(null);
  }

  override getHeader() {
    return this.mode() === 'preview' ? 'forms.headers.viewRequest' : super.getHeader();
  }

  /** Tells whether the mosque is free on the days and at the times that have been chosen so far. */
  protected async checkMosqueAvailability() {
    const event = this.createBody(this.model());
    event['activityDays'] = getOptionValue(event['activityDays']);
    const filter = Object.fromEntries(availabilityFields.map((key) => [key, event[key] ?? null]));
    if (Object.values(filter).every((value) => value === null)) return;
    const id = this.mode() === 'modify' ? event['id'] : null;
    const availabilityCall = defer(() =>
      this.activityClient.mosqueAvailabity(new EstablishReligiousActivityFilter({ ...filter, id })),
    );
    const response = await this.firstValueUntilLeave(this.commonService.withLoadingOverlay(availabilityCall));
    const messages = 'forms.notifications.submit';
    if (response === undefined) return this.commonService.showGenericError();
    if (response?.mosqueIsAvailable) this.dialogs.showError(`${messages}.errorMessageDetailsBookingError`);
    else
      this.dialogs.showMessage(`${messages}.successMosqueAvailableTitle`, `${messages}.successMosqueAvailableDetails`);
  }
}
