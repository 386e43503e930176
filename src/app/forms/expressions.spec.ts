import { parseExpression } from './expressions';

const model = {
  registrationType: '266990000',
  purpose: [] as unknown[],
  target: [{ value: 266990005 }],
  codes: ['1', 8],
  nationality: { value: 'other', label: 'Other' },
  gone: null,
  age: 0,
};
const formState = { viewForm: false, modify: true, entityName: 'qz_contact' };

const cases: [expression: string, result: unknown][] = [
  ['formState.viewForm || formState.modify', true],
  ['formState.entityName', 'qz_contact'],
  ["model.registrationType != 266990000 ?  'd-none': 'col-12 col-lg-9'", 'col-12 col-lg-9'],
  ['(model.purpose.length == 0 || model.purpose?.value != 266990004)', true],
  ['model.purpose == 0', true],
  ["model.purpose == ''", true],
  ['model.target == 266990005', false],
  ['model.nationality == 0', false],
  ['model.target.findIndex(e => e.value == 266990005) <= -1', false],
  ['model.target.findIndex(e => e?.value === 266990006) <= -1', true],
  ['model.codes.findIndex(code => code == 1) <= -1', false],
  ['model.missing.findIndex(e => e.value == 1) <= -1', false],
  ['model.missing.deep?.deeper', undefined],
  ['model.missing == model.gone', true],
  ['model.missing == 0', false],
  ['model.gone <= 0', false],
  ['model.missing < 1', false],
  ['model.age >  -1 && !model.age', true],
  ["model.registrationType === 266990000 && true || formState.modify == 'x'", false],
  ['!formState.viewForm && (formState.modify || model.gone)', true],
  ["['.doc', '.pdf']", ['.doc', '.pdf']],
  ['formState.viewForm ? 1 : formState.modify ? 2 : 3', 2],
];

describe('parseExpression', () => {
  it.each(cases)('evaluates "%s"', (expression, result) => {
    expect(parseExpression(expression)({ model, formState })).toEqual(result);
  });

  it('evaluates the current date and the same time tomorrow', () => {
    vi.useFakeTimers({ now: new Date('2026-12-31T10:00:00') });
    expect(parseExpression('new Date()')({})).toEqual(new Date('2026-12-31T10:00:00'));
    const tomorrow = 'formState.x || new Date(new Date().setDate(new Date().getDate() + 1))';
    expect(parseExpression(tomorrow)({})).toEqual(new Date('2027-01-01T10:00:00'));
    vi.useRealTimers();
  });

  it.each(['model.', 'model.a ==', '(model.a', 'model.a model.b', 'model.a ? 1', 'alert(1)', ''])(
    'throws an error for the unsupported expression "%s"',
    (expression) => expect(() => parseExpression(expression)).toThrow(),
  );
});
