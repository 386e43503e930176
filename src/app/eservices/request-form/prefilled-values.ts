import { getOptionValue, hasValue } from '../../forms/option-lists.service';
import { formatShortDate } from '../../forms/dates';
import { Model } from '../../forms/form-definition';

/**
 * Remembers which form values the app has prefilled, so that new account data does not overwrite the user's changes.
 */
export class PrefilledValues {
  /** Values that the app has prefilled. The keys are the field keys. */
  values: Model = {};
  /** All values from the latest call of `updatePrefilledValues()`, including empty ones. */
  private valuesOfLastUpdate: Model = {};
  /**
   * Original values of the prefilled fields. The form shows them again if the account no longer has a value, for
   * example after the user has signed out.
   */
  private replacedValues: Model = {};
  private filledOn = formatShortDate();

  /** Stores new prefilled values and returns those that the form must show. Omits fields that the user has changed. */
  updatePrefilledValues(newValues: Model, model: Model): Model {
    const previousValues = this.values;
    this.values = this.omitEmptyAndUserEnteredValues(newValues, model);
    this.valuesOfLastUpdate = newValues;
    const changes: Model = {};
    for (const [key, value] of Object.entries(this.getPrefilledOrOriginalValues(previousValues, newValues))) {
      const isFieldEmpty = model[key] === undefined || model[key] === null;
      const wasPrefilled = key in previousValues;
      const hasUserChange = getOptionValue(model[key]) !== getOptionValue(previousValues[key]);
      // The first prefilled value replaces any value in the field. Later prefilled values do not replace the user's
      // changes.
      const canReplaceFieldValue = wasPrefilled ? !hasUserChange : value !== null;
      if (!isFieldEmpty && !canReplaceFieldValue) continue;
      if (!wasPrefilled) this.replacedValues[key] = model[key];
      changes[key] = value;
    }
    return changes;
  }

  /**
   * Returns the latest prefilled values. If the app no longer prefills a field, returns the original value of the
   * field.
   */
  private getPrefilledOrOriginalValues(previousValues: Model, newValues: Model): Model {
    const changes: Model = {};
    for (const key of Object.keys(previousValues)) changes[key] = this.replacedValues[key];
    // If the account has no date of birth, the form data contains null instead of undefined.
    if (newValues['dateOfBirth'] === null) changes['dateOfBirth'] = null;
    return { ...changes, ...this.values };
  }

  /** Omits empty values, and values for fields that the user has filled in because the account had no value. */
  private omitEmptyAndUserEnteredValues(newValues: Model, model: Model): Model {
    const prefillableValues: Model = {};
    for (const [key, value] of Object.entries(newValues)) {
      const wasMissingInAccount = key in this.valuesOfLastUpdate && !(key in this.values);
      const isUserValue = wasMissingInAccount && hasValue(model[key]);
      const isEmpty = !Array.isArray(value) && !hasValue(value);
      if (!isEmpty && !isUserValue) prefillableValues[key] = value;
    }
    return prefillableValues;
  }

  /** Whether the form was prefilled on an earlier day and therefore shows an outdated date. */
  wasPrefilledOnEarlierDay(): boolean {
    return this.filledOn !== formatShortDate();
  }

  /** Returns the current date and time for the prefilled fields of a form. Omits fields that the user has changed. */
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
