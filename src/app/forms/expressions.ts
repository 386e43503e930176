import { FormlyExtension } from '@ngx-formly/core';
import { tomorrow } from '../common/tomorrow';

/**
 * Conditions of definitions that come from files, such as
 *
 *     model.registrationType != 266990000 || formState.viewForm
 *
 * Built-in definitions write them as functions. Texts know paths from `model` and `formState`, comparisons, `!`, `&&`,
 * `||`, the conditional, `list.findIndex(e => ...)`, numbers, texts, lists of texts, now, and this time tomorrow.
 */
type Names = Record<string, unknown>;
type Evaluate = (names: Names) => unknown;
type Operator = (left: never, right: never) => unknown;

const NOW = 'new Date()';
const TOMORROW = 'new Date(new Date().setDate(new Date().getDate() + 1))';
const escaped = (text: string) => text.replace(/[()+.]/g, '\\$&');
const TOKENS = new RegExp(
  `${escaped(TOMORROW)}|${escaped(NOW)}|'[^']*'|-?\\d+(?:\\.\\d+)?|[\\w$]+|\\?\\.|=>|===?|[!<>]=|&&|\\|\\||\\S`,
  'g',
);

const ordered = (compare: (left: number, right: number) => boolean) => (left: number, right: number) =>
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
  { '<': ordered((a, b) => a < b), '<=': ordered((a, b) => a <= b), '>': ordered((a, b) => a > b) },
];

export function readExpression(text: string): Evaluate {
  const tokens = text.match(TOKENS) ?? [];
  let position = 0;
  const take = (token: string) => tokens[position] === token && !!++position;
  const expect = (token: string) => {
    if (!take(token)) throw new Error(`"${text}": expected "${token}", found "${tokens[position] ?? 'the end'}"`);
  };

  const name = () => {
    const token = tokens[position++] ?? 'the end';
    if (!/^[A-Za-z_$][\w$]*$/.test(token)) throw new Error(`"${text}": expected a name, found "${token}"`);
    return token;
  };

  function conditional(): Evaluate {
    const condition = operation(0);
    if (!take('?')) return condition;
    const whenTrue = conditional();
    expect(':');
    const whenFalse = conditional();
    return (names) => (condition(names) ? whenTrue(names) : whenFalse(names));
  }

  function operation(level: number): Evaluate {
    if (level === OPERATORS.length) return operand();
    let result = operation(level + 1);
    while (tokens[position] in OPERATORS[level]) {
      const operator = OPERATORS[level][tokens[position++]];
      const [left, right] = [result, operation(level + 1)];
      result = (names) => operator(left(names) as never, right(names) as never);
    }
    return result;
  }

  function operand(): Evaluate {
    if (take('!')) {
      const negated = operand();
      return (names) => !negated(names);
    }
    if (take('(')) {
      const inner = conditional();
      expect(')');
      return inner;
    }
    if (take('[')) return list();
    if (take(NOW)) return () => new Date();
    if (take(TOMORROW)) return tomorrow;

    if (take('true')) return () => true;
    const token = tokens[position] ?? '';
    if (/^['\d-]/.test(token)) {
      position++;
      const literal = token.startsWith("'") ? token.slice(1, -1) : Number(token);
      return () => literal;
    }
    const root = name();
    return path((names) => names[root]);
  }

  function list(): Evaluate {
    const items: Evaluate[] = [];
    while (!take(']')) {
      items.push(operand());
      take(',');
    }
    return (names) => items.map((item) => item(names));
  }

  function path(start: Evaluate): Evaluate {
    if (!take('.') && !take('?.')) return start;
    const member = name();
    if (member !== 'findIndex') return path((names) => (start(names) as Names | undefined)?.[member]);
    expect('(');
    const element = name();
    expect('=>');
    const matches = conditional();
    expect(')');
    return (names) =>
      (start(names) as unknown[] | undefined)?.findIndex((item) => matches({ ...names, [element]: item }));
  }

  const result = conditional();
  if (position < tokens.length) throw new Error(`"${text}": unexpected "${tokens[position]}"`);
  return result;
}

/** Lets the kit evaluate the conditions of a file as it does those of built-in definitions. */
export const conditionTexts: FormlyExtension = {
  prePopulate({ expressions = {} }) {
    for (const [target, expression] of Object.entries(expressions)) {
      if (typeof expression !== 'string') continue;
      const evaluate = readExpression(expression);
      expressions[target] = ({ model, options }) => evaluate({ model, formState: options?.formState });
    }
  },
};
