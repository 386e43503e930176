import { FormlyExtension } from '@ngx-formly/core';
import { getTomorrow } from '../common/tomorrow';

/**
 * Conditions of definitions that come from files, such as
 *
 *     model.registrationType != 266990000 || formState.viewForm
 *
 * Built-in definitions write them as functions. Texts know paths from `model` and `formState`, comparisons, `!`, `&&`,
 * `||`, the conditional, `list.findIndex(e => ...)`, numbers, texts, lists of texts, now, and this time tomorrow.
 */
type Variables = Record<string, unknown>;
type Evaluate = (variables: Variables) => unknown;
type Operator = (left: never, right: never) => unknown;

const NOW = 'new Date()';
const TOMORROW = 'new Date(new Date().setDate(new Date().getDate() + 1))';
const escapeRegExp = (text: string) => text.replace(/[()+.]/g, '\\$&');
const TOKENS = new RegExp(
  `${escapeRegExp(TOMORROW)}|${escapeRegExp(NOW)}|'[^']*'|-?\\d+(?:\\.\\d+)?|[\\w$]+|\\?\\.|=>|===?|[!<>]=|&&|\\|\\||\\S`,
  'g',
);

const withoutNullish = (compare: (left: number, right: number) => boolean) => (left: number, right: number) =>
  left != null && right != null && compare(left, right);

/** From the loosest to the tightest. */
const OPERATORS: Record<string, Operator>[] = [
  { '||': (left, right) => left || right },
  { '&&': (left, right) => left && right },
  {
    '==': (left, right) => left == right,
    '!=': (left, right) => left != right,
    '===': (left, right) => left === right,
  },
  {
    '<': withoutNullish((a, b) => a < b),
    '<=': withoutNullish((a, b) => a <= b),
    '>': withoutNullish((a, b) => a > b),
  },
];

export function parseExpression(text: string): Evaluate {
  const tokens = text.match(TOKENS) ?? [];
  let position = 0;
  const consume = (token: string) => tokens[position] === token && !!++position;
  const expect = (token: string) => {
    if (!consume(token)) throw new Error(`"${text}": expected "${token}", found "${tokens[position] ?? 'the end'}"`);
  };

  const parseName = () => {
    const token = tokens[position++] ?? 'the end';
    if (!/^[A-Za-z_$][\w$]*$/.test(token)) throw new Error(`"${text}": expected a name, found "${token}"`);
    return token;
  };

  function parseConditional(): Evaluate {
    const condition = parseOperation(0);
    if (!consume('?')) return condition;
    const whenTrue = parseConditional();
    expect(':');
    const whenFalse = parseConditional();
    return (variables) => (condition(variables) ? whenTrue(variables) : whenFalse(variables));
  }

  function parseOperation(level: number): Evaluate {
    if (level === OPERATORS.length) return parseOperand();
    let result = parseOperation(level + 1);
    while (tokens[position] in OPERATORS[level]) {
      const operator = OPERATORS[level][tokens[position++]];
      const [left, right] = [result, parseOperation(level + 1)];
      result = (variables) => operator(left(variables) as never, right(variables) as never);
    }
    return result;
  }

  function parseOperand(): Evaluate {
    if (consume('!')) {
      const negated = parseOperand();
      return (variables) => !negated(variables);
    }
    if (consume('(')) {
      const inner = parseConditional();
      expect(')');
      return inner;
    }
    if (consume('[')) return parseList();
    if (consume(NOW)) return () => new Date();
    if (consume(TOMORROW)) return getTomorrow;

    if (consume('true')) return () => true;
    const token = tokens[position] ?? '';
    if (/^['\d-]/.test(token)) {
      position++;
      const literal = token.startsWith("'") ? token.slice(1, -1) : Number(token);
      return () => literal;
    }
    const root = parseName();
    return parsePath((variables) => variables[root]);
  }

  function parseList(): Evaluate {
    const items: Evaluate[] = [];
    while (!consume(']')) {
      items.push(parseOperand());
      consume(',');
    }
    return (variables) => items.map((item) => item(variables));
  }

  function parsePath(getObject: Evaluate): Evaluate {
    if (!consume('.') && !consume('?.')) return getObject;
    const property = parseName();
    if (property !== 'findIndex')
      return parsePath((variables) => (getObject(variables) as Variables | undefined)?.[property]);
    expect('(');
    const element = parseName();
    expect('=>');
    const matches = parseConditional();
    expect(')');
    return (variables) =>
      (getObject(variables) as unknown[] | undefined)?.findIndex((item) => matches({ ...variables, [element]: item }));
  }

  const result = parseConditional();
  if (position < tokens.length) throw new Error(`"${text}": unexpected "${tokens[position]}"`);
  return result;
}

/** Lets the kit evaluate the conditions of a file as it does those of built-in definitions. */
export const stringExpressions: FormlyExtension = {
  prePopulate({ expressions = {} }) {
    for (const [target, expression] of Object.entries(expressions)) {
      if (typeof expression !== 'string') continue;
      const evaluate = parseExpression(expression);
      expressions[target] = ({ model, options }) => evaluate({ model, formState: options?.formState });
    }
  },
};
