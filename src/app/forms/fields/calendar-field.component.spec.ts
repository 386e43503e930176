/*
 * Tests date and time fields through the whole form, with a fake modal service in place of the
 * sheet. Each test renders one field, lets the sheet close with a chosen result, and checks which
 * date the sheet was given or what the model holds afterwards. The clock is fixed, because the
 * default dates depend on the current time.
 */
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { createUaeDate, formatUaeDate } from '../../api/core/uae-time';
import { ModalService } from '../../common/page/modal.service';
import { pastDateBounds } from '../dates';
import { dateField, FormField, Model, timeField } from '../form-definition';
import { FormComponent } from '../form.component';
import { lazyFieldTypes } from '../lazy-field-types';

/**
 * Months count from 0, so 11 is December: 20/12/2026, 08:53.
 */
const now = createUaeDate(2026, 11, 20, 8, 53);
/**
 * Shared by all tests, so `openSheet` sets the result before each click and reads only the latest
 * call.
 */
const modals = { open: vi.fn() };

async function renderField(field: FormField, model: Model = {}) {
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), lazyFieldTypes, { provide: ModalService, useValue: modals }],
  });
  const fixture = TestBed.createComponent(FormComponent);
  const inputs = { form: new FormGroup({}), fields: [field], model };
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.autoDetectChanges();
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  const onInput = vi.fn();
  element.addEventListener('input', onInput);
  return {
    model,
    onInput,
    /** Opens the sheet, which closes with the given result. Returns the date at which it has opened. */
    openSheet: async (result?: Date | null): Promise<Date> => {
      // A date stands for "Select", null for "Clear" and undefined for "Cancel".
      modals.open.mockResolvedValue({ data: result });
      element.querySelector('button')!.click();
      await fixture.whenStable();
      return modals.open.mock.lastCall![2].componentProps.value;
    },
  };
}

// Without fake timers this replaces only the date, so real timers still run while a fixture
// becomes stable.
beforeEach(() => void vi.setSystemTime(now));
afterEach(() => void vi.useRealTimers());

// The bounds move the default date: 18 years before 2026 gives 2008, and a minimum of 03/02/2027
// lies after today and wins.
it.each([
  ['today', dateField('day', ''), '20/12/2026'],
  ['the latest valid date', dateField('day', '', pastDateBounds(18)), '20/12/2008'],
  ['the earliest valid date', dateField('day', '', { minDate: createUaeDate(2027, 1, 3) }), '03/02/2027'],
  ['a usual date of birth', dateField('day', '', { ...pastDateBounds(), yearsBack: 30 }), '20/12/1996'],
])('the date picker of an empty field opens at %s', async (_, field, expected) => {
  const { openSheet } = await renderField(field);
  expect(formatUaeDate(await openSheet())).toBe(expected);
});

it('the time picker of an empty field opens at the last full hour', async () => {
  const { openSheet } = await renderField(timeField('time', ''));
  expect(await openSheet()).toEqual(createUaeDate(2026, 11, 20, 8));
});

it('a date field changes its value on "Select" and "Clear", but not on "Cancel"', async () => {
  const { model, onInput, openSheet } = await renderField(dateField('day', '', { required: false }));
  const selectedDate = createUaeDate(2027, 2, 1);
  await openSheet(selectedDate);
  // Noon in the UAE is 08:00 in UTC.
  expect(model['day']).toBe('2027-03-01T08:00:00.000Z');
  // The sheet opens again at the selected date, and cancelling it neither changes the model nor
  // fires another input event.
  expect(await openSheet(undefined)).toEqual(selectedDate);
  expect(model['day']).toBe('2027-03-01T08:00:00.000Z');
  expect(onInput).toHaveBeenCalledTimes(1);
  await openSheet(null);
  expect(model['day']).toBeNull();
  expect(onInput).toHaveBeenCalledTimes(2);
});
