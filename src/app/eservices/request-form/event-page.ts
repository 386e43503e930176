import { Directive, inject } from '@angular/core';
import { defer } from 'rxjs';
import {
  EstablishReligiousActivityClient,
  EstablishReligiousActivityFilter,
  EstablishReligiousActivityResult,
} from '../../api/establish-religious-activity';
import { getOptionValue } from '../../forms/option-lists.service';
import { availabilityFields } from './event-fields';
import { filterMosquesByRegion } from './filter-mosques-by-region';
import { StoredRequest } from './request-config';
import { RequestPage } from './request-page';

/** Base class of pages on which the user requests a permit for an event, such as a religious activity. */
@Directive()
export abstract class EventPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  private readonly activityClient = inject(EstablishReligiousActivityClient);

  constructor() {
    super();
    filterMosquesByRegion(this, { region: 'region', mosque: 'mosqueNameNumber' });
  }

  override getHeaderKey() {
    return this.mode() === 'preview' ? 'forms.headers.viewRequest' : super.getHeaderKey();
  }

  /** Checks whether the selected mosque is available at the time of the event, and shows the result. */
  protected async checkMosqueAvailability() {
    const event = this.createRequestBody(this.model());
    // An empty list becomes undefined, so that it counts as an empty value below.
    event['activityDays'] = getOptionValue(event['activityDays']);
    const filter = Object.fromEntries(availabilityFields.map((key) => [key, event[key] ?? null]));
    const isFilterEmpty = Object.values(filter).every((value) => value === null);
    if (isFilterEmpty) return;
    // The permit that the user modifies does not count as another booking.
    const id = this.mode() === 'modify' ? event['id'] : null;
    const availabilityFilter = new EstablishReligiousActivityFilter({ ...filter, id });
    this.showMosqueAvailability(
      await this.commonService.send(defer(() => this.activityClient.mosqueAvailabity(availabilityFilter))),
    );
  }

  private showMosqueAvailability(availabilityResponse?: EstablishReligiousActivityResult | null) {
    const hasFailed = availabilityResponse === undefined;
    if (hasFailed) return this.commonService.showGenericError();
    // `mosqueIsAvailable` is misleading: it is true if the mosque is already taken.
    const isTaken = availabilityResponse?.mosqueIsAvailable;
    const messages = 'forms.notifications.submit';
    if (isTaken) this.dialogs.showError(`${messages}.errorMessageDetailsBookingError`);
    else
      this.dialogs.showMessage(`${messages}.successMosqueAvailableTitle`, `${messages}.successMosqueAvailableDetails`);
  }
}
