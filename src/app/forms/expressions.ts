import { FormlyExtension } from '@ngx-formly/core';
import { getTomorrow } from '../common/tomorrow';

type Variables = Record<string, unknown>;
/** A parsed expression. Returns its value for the given variables, such as `model` and `formState`. */
type Evaluate = (variables: Variables) => unknown;
type Operator = (left: never, right: never) => unknown;

const NOW = 'new Date()';
const TOMORROW = 'new Date(new Date().setDate(new Date().getDate() + 1))';
const escapeRegExp = (text: string) => text.replace(/[()+.]/g, '\\$&');
const TOKENS = new RegExp(
  `${escapeRegExp(TOMORROW)}|${escapeRegExp(NOW)}|'[^']*'|-?\\d+(?:\\.\\d+)?|[\\w$]+|\\?\\.|=>|===?|[!<>]=|&&|\\|\\||\\S`,
  'g',
);

/** Makes a comparison return false if a value is null or undefined. In JavaScript, `null <= 0` is true. */
const withoutNullish = (compare: (left: number, right: number) => boolean) => (left: number, right: number) =>
  left != null && right != null && compare(left, right);

/** The binary operators by precedence. The last group binds most tightly. */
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

/**
 * Parses a condition from a form definition in JSON, such as `model.type != 2 || formState.viewForm`. Returns a
 * function that evaluates the condition. Supports only the operators, lists and paths that these conditions need.
 */
export function parseExpression(text: string): Evaluate {
  const tokens = text.match(TOKENS) ?? [];
  let position = 0;

  /** Skips the next token if it is the given one. Returns whether it was skipped. */
  function skip(token: string): boolean {
    const isNext = tokens[position] === token;
    if (isNext) position++;
    return isNext;
  }

  /** Skips the given token. Throws if another token comes next. */
  function expect(token: string) {
    if (!skip(token)) throw new Error(`"${text}": expected "${token}", found "${tokens[position] ?? 'the end'}"`);
  }

  function parseName(): string {
    const token = tokens[position++] ?? 'the end';
    const isName = /^[A-Za-z_$][\w$]*$/.test(token);
    if (!isName) throw new Error(`"${text}": expected a name, found "${token}"`);
    return token;
  }

  /** Parses an expression that may have the form `condition ? value : otherValue`. */
  function parseConditional(): Evaluate {
    const condition = parseOperation(0);
    if (!skip('?')) return condition;
    const whenTrue = parseConditional();
    expect(':');
    const whenFalse = parseConditional();
    return (variables) => (condition(variables) ? whenTrue(variables) : whenFalse(variables));
  }

  /**
   * Parses binary operations, such as `a == b && c`. `precedence` is the index of the first group in `OPERATORS` that
   * can occur.
   */
  function parseOperation(precedence: number): Evaluate {
    if (precedence === OPERATORS.length) return parseOperand();
    const operators = OPERATORS[precedence];
    let result = parseOperation(precedence + 1);
    while (tokens[position] in operators) {
      const operator = operators[tokens[position]];
      position++;
      const left = result;
      const right = parseOperation(precedence + 1);
      result = (variables) => operator(left(variables) as never, right(variables) as never);
    }
    return result;
  }

  /** Parses an expression without binary operators, such as `!a`, `(a || b)`, `[1, 2]`, `'text'` or `model.a`. */
  function parseOperand(): Evaluate {
    if (skip('!')) {
      const operand = parseOperand();
      return (variables) => !operand(variables);
    }
    if (skip('(')) {
      const expression = parseConditional();
      expect(')');
      return expression;
    }
    if (skip('[')) return parseListItems();
    if (skip(NOW)) return () => new Date();
    if (skip(TOMORROW)) return getTomorrow;
    if (skip('true')) return () => true;
    const isLiteral = /^['\d-]/.test(tokens[position] ?? '');
    if (isLiteral) return parseLiteral();
    const variableName = parseName();
    return parsePath((variables) => variables[variableName]);
  }

  /** Parses a string or a number in an expression. */
  function parseLiteral(): Evaluate {
    const token = tokens[position++];
    const literal = token.startsWith("'") ? token.slice(1, -1) : Number(token);
    return () => literal;
  }

  /** Parses the rest of a list after its opening bracket, such as `1, 2]`. */
  function parseListItems(): Evaluate {
    const items: Evaluate[] = [];
    while (!skip(']')) {
      items.push(parseOperand());
      skip(',');
    }
    return (variables) => items.map((item) => item(variables));
  }

  /** Parses the properties that follow an object, such as `.purpose?.value`. */
  function parsePath(getObject: Evaluate): Evaluate {
    const hasProperty = skip('.') || skip('?.');
    if (!hasProperty) return getObject;
    const property = parseName();
    if (property === 'findIndex') return parseFindIndex(getObject);
    return parsePath((variables) => (getObject(variables) as Variables | undefined)?.[property]);
  }

  /** Parses the argument of `findIndex`, such as `(e => e.value == 1)`. */
  function parseFindIndex(getList: Evaluate): Evaluate {
    expect('(');
    const itemName = parseName();
    expect('=>');
    const matches = parseConditional();
    expect(')');
    return (variables) => {
      const list = getList(variables) as unknown[] | undefined;
      return list?.findIndex((item) => matches({ ...variables, [itemName]: item }));
    };
  }

  const result = parseConditional();
  if (position < tokens.length) throw new Error(`"${text}": unexpected "${tokens[position]}"`);
  return result;
}

/** Formly extension for form definitions in JSON files. Evaluates their conditions, which are strings. */
export const stringExpressions: FormlyExtension = {
  /** Converts the string conditions of a field to functions. */
  prePopulate({ expressions = {} }) {
    for (const [propertyPath, expression] of Object.entries(expressions)) {
      if (typeof expression !== 'string') continue;
      const evaluate = parseExpression(expression);
      expressions[propertyPath] = ({ model, options }) => evaluate({ model, formState: options?.formState });
    }
  },
};
