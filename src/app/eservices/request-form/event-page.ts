import { Directive, inject } from '@angular/core';
import {
  EstablishReligiousActivityClient,
  EstablishReligiousActivityFilter,
  EstablishReligiousActivityResult,
} from '../../api/establish-religious-activity';
import { Model } from '../../forms/form-definition';
import { getOptionValue } from '../../forms/option-lists.service';
import { watchSelection } from './dependent-options';
import { availabilityFields, isOutsideMosque } from './event-fields';
import { filterMosquesByRegion } from './filter-mosques-by-region';
import { StoredRequest } from './request-config';
import { RequestPage } from './request-page';

/** Base class of pages on which the user requests a permit for an event, such as a religious activity. */
@Directive()
export abstract class EventPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  private readonly activityClient = inject(EstablishReligiousActivityClient);

  constructor() {
    super();
    filterMosquesByRegion(this, {
      region: 'region',
      mosque: 'mosqueNameNumber',
      isMosqueNeeded: () => !isOutsideMosque(this.state(), this.model()),
    });
    watchSelection(this, 'activityPlace', ({ isUserChange }) => {
      if (isUserChange) this.updateMosques();
    });
  }

  /** Offers the mosques of the selected region, as if the user selected this region again. */
  private updateMosques() {
    this.getField('region')?.props?.['onChange']?.({ value: this.model()['region'] });
  }

  override getHeaderKey() {
    return this.mode() === 'preview' ? 'forms.headers.viewRequest' : super.getHeaderKey();
  }

  /** Checks whether the selected mosque is available at the time of the event, and shows the result. */
  protected async checkMosqueAvailability() {
    const event = this.createRequestBody(this.model());
    const placeAndTime = getPlaceAndTime(event);
    // Without any of these values, there is nothing to check.
    const hasEnteredValue = Object.values(placeAndTime).some((value) => value !== null);
    if (!hasEnteredValue) return;
    // The permit that the user modifies does not count as another booking.
    const ignoredPermitId = this.mode() === 'modify' ? event['id'] : null;
    const filter = new EstablishReligiousActivityFilter({ ...placeAndTime, id: ignoredPermitId });
    const response = await this.commonService.send(this.activityClient.mosqueAvailabity(filter));
    const hasFailed = response === undefined;
    if (hasFailed) this.commonService.showGenericError();
    else this.showMosqueAvailability(response);
  }

  /** Tells the user whether they can book the mosque. An empty response means that it is available. */
  private showMosqueAvailability(response: EstablishReligiousActivityResult | null) {
    // `mosqueIsAvailable` is misleading: it is true if the mosque is already taken.
    const isTaken = response?.mosqueIsAvailable;
    const messages = 'forms.notifications.submit';
    if (isTaken) this.dialogs.showError(`${messages}.errorMessageDetailsBookingError`);
    else
      this.dialogs.showMessage(`${messages}.successMosqueAvailableTitle`, `${messages}.successMosqueAvailableDetails`);
  }
}

/** Returns the mosque, the dates, the days and the times of an event. Values that the user has not entered are null. */
function getPlaceAndTime(event: Model): Model {
  // Returns undefined for an empty list of days.
  const activityDays = getOptionValue(event['activityDays']);
  const enteredValues: Model = { ...event, activityDays };
  return Object.fromEntries(availabilityFields.map((key) => [key, enteredValues[key] ?? null]));
}
