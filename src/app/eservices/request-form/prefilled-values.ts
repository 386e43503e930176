import { getOptionValue, hasValue } from '../../forms/option-lists.service';
import { formatShortDate } from '../../forms/dates';
import { Model } from '../../forms/form-definition';

/** Tracks which values the app has filled in, so that updates do not overwrite the user's changes. */
export class PrefilledValues {
  /** Latest prefilled values by field key. */
  values: Model = {};
  /** All values of the latest update, including empty ones. */
  private valuesOfLastUpdate: Model = {};
  /** Form data that prefilled values have replaced. It returns when the account no longer has a value. */
  private replacedValues: Model = {};
  private filledOn = formatShortDate();

  /** Returns the changes that update the prefilled values in a form. Values that the user has changed are left out. */
  updateValues(newValues: Model, model: Model): Model {
    const previousValues = this.values;
    this.values = this.omitEmptyAndUserValues(newValues, model);
    this.valuesOfLastUpdate = newValues;
    const changes: Model = {};
    for (const [key, value] of Object.entries(this.getCurrentAndRestoredValues(previousValues, newValues))) {
      const isFieldEmpty = model[key] === undefined || model[key] === null;
      const wasPrefilled = key in previousValues;
      const hasUserChange = getOptionValue(model[key]) !== getOptionValue(previousValues[key]);
      // The first prefilled value replaces any form data. Later values never replace a change by the user.
      const canReplaceFieldValue = wasPrefilled ? !hasUserChange : value !== null;
      if (!isFieldEmpty && !canReplaceFieldValue) continue;
      if (!wasPrefilled) this.replacedValues[key] = model[key];
      changes[key] = value;
    }
    return changes;
  }

  /** Returns the latest prefilled values, and the original form data for values that are no longer prefilled. */
  private getCurrentAndRestoredValues(previousValues: Model, newValues: Model): Model {
    const changes: Model = {};
    for (const key of Object.keys(previousValues)) changes[key] = this.replacedValues[key];
    // The account data contains null if the date of birth is missing.
    if (newValues['dateOfBirth'] === null) changes['dateOfBirth'] = null;
    return { ...changes, ...this.values };
  }

  /**
   * Returns the new values that are not empty. Leaves out fields that the user had to fill in because the account
   * lacked the value.
   */
  private omitEmptyAndUserValues(newValues: Model, model: Model): Model {
    const prefillableValues: Model = {};
    for (const [key, value] of Object.entries(newValues)) {
      const wasMissingInAccount = key in this.valuesOfLastUpdate && !(key in this.values);
      const isUserValue = wasMissingInAccount && hasValue(model[key]);
      const isEmpty = !Array.isArray(value) && !hasValue(value);
      if (!isEmpty && !isUserValue) prefillableValues[key] = value;
    }
    return prefillableValues;
  }

  /** Whether the values were filled in on an earlier day. */
  isFromEarlierDay(): boolean {
    return this.filledOn !== formatShortDate();
  }

  /** Returns the changes that update the date and time in a form. Values that the user has changed are left out. */
  updateDateAndTime(newValues: Model, model: Model): Model {
    const changes: Model = {};
    for (const [key, value] of Object.entries(newValues)) {
      const isUnchanged = key in this.values && model[key] === this.values[key];
      if (isUnchanged) changes[key] = value;
    }
    this.values = { ...this.values, ...changes };
    this.filledOn = formatShortDate();
    return changes;
  }
}
