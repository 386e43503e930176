import { getOptionValue, hasValue } from '../../forms/option-lists.service';
import { formatShortDate } from '../../forms/dates';
import { Model } from '../../forms/form-definition';

/** What a form says by itself, such as the applicant's name, beside what the person makes of it. */
export class PrefilledValues {
  /** By the keys of their fields, as they were told last. */
  values: Model = {};
  /** All that was asked for, also what has no value yet. */
  private latestUpdate: Model = {};
  /** What stood in their places. It comes back once they are not told any more. */
  private replacedValues: Model = {};
  private filledOn = formatShortDate();

  /**
   * Returns the changes that bring the latest prefilled values into the form. Values that the user has entered stay, and
   * values that the account no longer has are removed.
   */
  update(newValues: Model, model: Model): Model {
    const previousValues = this.values;
    this.values = this.selectValues(newValues, model);
    this.latestUpdate = newValues;
    const changes: Model = {};
    for (const key of Object.keys(previousValues)) changes[key] = this.replacedValues[key];
    // The account data contains null for a missing date of birth.
    if (newValues['dateOfBirth'] === null) changes['dateOfBirth'] = null;
    Object.assign(changes, this.values);

    const applicableChanges: Model = {};
    for (const [key, value] of Object.entries(changes)) {
      const wasPrefilled = key in previousValues;
      const isEmpty = model[key] === undefined || model[key] === null;
      const isUnchanged = wasPrefilled && getOptionValue(model[key]) === getOptionValue(previousValues[key]);
      const isFirstValue = !wasPrefilled && value !== null;
      if (!isEmpty && !isUnchanged && !isFirstValue) continue;
      if (!wasPrefilled) this.replacedValues[key] = model[key];
      applicableChanges[key] = value;
    }
    return applicableChanges;
  }

  /** Selects the new values that are not empty. A field that the user had to fill in, because its value was missing, stays. */
  private selectValues(newValues: Model, model: Model): Model {
    const selectedValues: Model = {};
    for (const [key, value] of Object.entries(newValues)) {
      const wasMissing = key in this.latestUpdate && !(key in this.values);
      const isUserValue = wasMissing && hasValue(model[key]);
      const isUsable = Array.isArray(value) || hasValue(value);
      if (isUsable && !isUserValue) selectedValues[key] = value;
    }
    return selectedValues;
  }

  /** Whether they were told on an earlier day. */
  isFromEarlierDay(): boolean {
    return this.filledOn !== formatShortDate();
  }

  /** Returns the changes that bring the current date and time into a form that was opened on an earlier day. */
  updateDate(newValues: Model, model: Model): Model {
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
