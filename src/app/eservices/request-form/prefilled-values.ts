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
   * What brings the newest values into a form, and takes the earlier ones out, but for what the person has changed. An
   * empty value never replaces what the form holds; a missing day of birth, which is null, fills what is empty.
   */
  update(newValues: Model, model: Model): Model {
    const previousValues = this.values;
    // what nobody could tell before, and the person has filled in himself, stays his
    const isUserValue = (key: string) => key in this.latestUpdate && !(key in previousValues) && hasValue(model[key]);
    const entries = Object.entries(newValues).filter(([key]) => !isUserValue(key));
    this.latestUpdate = newValues;
    this.values = Object.fromEntries(entries.filter(([, value]) => Array.isArray(value) || hasValue(value)));
    const changes = {
      ...Object.fromEntries(Object.keys(previousValues).map((key) => [key, this.replacedValues[key]])),
      ...(newValues['dateOfBirth'] === null && { dateOfBirth: null }),
      ...this.values,
    };
    const isReplaceable = ([key, value]: [string, unknown]) =>
      (model[key] ?? undefined) === undefined ||
      (key in previousValues ? getOptionValue(model[key]) === getOptionValue(previousValues[key]) : value !== null);
    const replaceableEntries = Object.entries(changes).filter(isReplaceable);
    for (const [key] of replaceableEntries) if (!(key in previousValues)) this.replacedValues[key] = model[key];
    return Object.fromEntries(replaceableEntries);
  }

  /** Whether they were told on an earlier day. */
  isFromEarlierDay(): boolean {
    return this.filledOn !== formatShortDate();
  }

  /** What brings the day, and the time, into a form that was opened yesterday and is sent now. */
  updateDate(newValues: Model, model: Model): Model {
    const isUnchanged = ([key]: [string, unknown]) => key in this.values && model[key] === this.values[key];
    const changes = Object.fromEntries(Object.entries(newValues).filter(isUnchanged));
    this.values = { ...this.values, ...changes };
    this.filledOn = formatShortDate();
    return changes;
  }
}
