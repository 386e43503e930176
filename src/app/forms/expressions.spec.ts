import { evaluateCondition } from './expressions';

const context = {
  model: { type: '2', contact: { city: 'Karsa' } },
  formState: { isNew: true, isDisabled: false, maxDate: '2026-12-31' },
};

it.each([
  ['formState.maxDate', '2026-12-31'],
  ['model.contact.city', 'Karsa'],
  ['model.organization.type', undefined],
  ['!formState.isDisabled', true],
  ['!formState.isNew', false],
  ['model.type != 2', false],
  ['model.type != 3', true],
  ['model.organization.type != 2', true],
  ['formState.isDisabled || !formState.isNew', false],
  ['formState.isDisabled || formState.isNew', true],
])('evaluateCondition() evaluates "%s" to %o', (condition, value) => {
  expect(evaluateCondition(condition, context)).toBe(value);
});

it('evaluateCondition() throws an error for an unsupported condition', () => {
  expect(() => evaluateCondition('model.type > 2', context)).toThrow();
});
