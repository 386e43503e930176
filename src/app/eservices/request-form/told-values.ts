import { isMade, valueOf } from '../../forms/choice-lists.service';
import { todayText } from '../../forms/dates';
import { Model } from '../../forms/definition';

/** What a form says by itself, such as the applicant's name, beside what the person makes of it. */
export class ToldValues {
  /** By the keys of their fields, as they were told last. */
  values: Model = {};
  /** All that was asked for, also what has no value yet. */
  private asked: Model = {};
  /** What stood in their places. It comes back once they are not told any more. */
  private replaced: Model = {};
  private day = todayText();

  /**
   * What brings the newest values into a form, and takes the earlier ones out, but for what the person has changed. An
   * empty value never replaces what the form holds; a missing day of birth, which is null, fills what is empty.
   */
  update(told: Model, model: Model): Model {
    const former = this.values;
    // what nobody could tell before, and the person has filled in himself, stays his
    const isOwn = (key: string) => key in this.asked && !(key in former) && isMade(model[key]);
    const entries = Object.entries(told).filter(([key]) => !isOwn(key));
    this.asked = told;
    this.values = Object.fromEntries(entries.filter(([, value]) => Array.isArray(value) || isMade(value)));
    const changes = {
      ...Object.fromEntries(Object.keys(former).map((key) => [key, this.replaced[key]])),
      ...(told['dateOfBirth'] === null && { dateOfBirth: null }),
      ...this.values,
    };
    const isOpen = ([key, value]: [string, unknown]) =>
      (model[key] ?? undefined) === undefined ||
      (key in former ? valueOf(model[key]) === valueOf(former[key]) : value !== null);
    const open = Object.entries(changes).filter(isOpen);
    for (const [key] of open) if (!(key in former)) this.replaced[key] = model[key];
    return Object.fromEntries(open);
  }

  /** Whether they were told on an earlier day. */
  areOld(): boolean {
    return this.day !== todayText();
  }

  /** What brings the day, and the time, into a form that was opened yesterday and is sent now. */
  updateDay(told: Model, model: Model): Model {
    const isUnchanged = ([key]: [string, unknown]) => key in this.values && model[key] === this.values[key];
    const changes = Object.fromEntries(Object.entries(told).filter(isUnchanged));
    this.values = { ...this.values, ...changes };
    this.day = todayText();
    return changes;
  }
}
