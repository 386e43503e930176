import { FormlyExtension } from '@ngx-formly/core';

/** The objects that a condition can read: `model` and `formState`. */
type Context = Record<string, unknown>;

/** Matches "model.type", "!model.type" and "model.type != 2". */
const TERM = /^(?<not>!?)(?<path>[\w.]+)(?: != (?<excludedNumber>\d+))?$/;

/** Returns the value at a path such as "model.contact.name", or undefined if a part of the path is missing. */
const getValue = (context: Context, path: string) =>
  path.split('.').reduce<unknown>((object, name) => (object as Context | undefined)?.[name], context);

/** Evaluates one part of a condition: "model.type", "!model.type" or "model.type != 2". */
function evaluateTerm(term: string, context: Context): unknown {
  const match = TERM.exec(term);
  if (!match) throw new Error(`Unsupported condition in a JSON form: ${term}`);
  const { not, path, excludedNumber } = match.groups!;
  const value = getValue(context, path);
  if (excludedNumber) return String(value) !== excludedNumber;
  const isNegated = not === '!';
  return isNegated ? !value : value;
}

/**
 * Evaluates a condition of a form in a JSON file: "path", "!path" or "path != number", or two of them joined by "||". A
 * single path returns its value, such as a date.
 */
export function evaluateCondition(condition: string, context: Context): unknown {
  const values = condition.split(' || ').map((term) => evaluateTerm(term, context));
  return values.reduce((value, otherValue) => value || otherValue);
}

/** Formly extension that evaluates the conditions of forms in JSON files, which are strings. */
export const stringExpressions: FormlyExtension = {
  /**
   * Replaces each condition that is a string, such as "!model.type", with a function. Formly would create this function
   * with `Function()`, which the Content Security Policy forbids.
   */
  prePopulate({ expressions = {} }) {
    for (const [property, condition] of Object.entries(expressions)) {
      if (typeof condition !== 'string') continue;
      expressions[property] = ({ model, options }) =>
        evaluateCondition(condition, { model, formState: options?.formState });
    }
  },
};
