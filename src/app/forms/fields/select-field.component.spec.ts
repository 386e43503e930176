/*
 * Tests the select fields through a complete rendered form, with the modal service replaced by a
 * mock. The first two tests drive the native select and check which value reaches the model. The
 * last one answers the mocked modal with different selections and checks when the field value
 * changes.
 */
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { ModalService } from '../../common/page/modal.service';
import { dropdown, FormField, Model, picker } from '../form-definition';
import { FormComponent } from '../form.component';
import { lazyFieldTypes } from '../lazy-field-types';

/**
 * The index becomes the value: Jamaica is 0, Japan is 1 and Jordan is 2.
 */
const options = ['Jamaica', 'Japan', 'Jordan'].map((label, value) => new OptionItem({ label, value }));
const [jamaica, japan, jordan] = options;
const modals = { open: vi.fn() };

async function renderField(field: FormField, model: Model) {
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), lazyFieldTypes, { provide: ModalService, useValue: modals }],
  });
  const fixture = TestBed.createComponent(FormComponent);
  const inputs = { form: new FormGroup({}), fields: [field], model };
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.autoDetectChanges();
  // The field must be rendered before the query below. For a field with a button, `select` is null
  // despite the assertion.
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  return { fixture, element, select: element.querySelector('select')! };
}

const getVisibleLabel = (select: HTMLSelectElement) => select.selectedOptions[0].text.trim();

it.each<[string, typeof picker, unknown, unknown]>([
  ['the value of an option', picker, '2', 1],
  ['an option', dropdown, { label: 'Jordan', value: '2' }, japan],
])('a native select shows and sets %s', async (_, createField, storedValue, expectedValue) => {
  const model: Model = { country: storedValue };
  // Returns the model value at the time of the call, which proves that the model is updated before
  // the callback runs.
  const onChange = vi.fn(() => model['country']);
  const { select } = await renderField(createField('country', '', { options, onChange }), model);
  expect(getVisibleLabel(select)).toBe('Jordan');
  // The placeholder has the index 0, so the index 2 is Japan. Setting it in code fires no event,
  // hence the dispatch.
  select.selectedIndex = 2;
  select.dispatchEvent(new Event('change'));
  expect(getVisibleLabel(select)).toBe('Japan');
  expect(onChange).toHaveBeenCalledWith({ value: expectedValue });
  expect(onChange).toHaveReturnedWith(expectedValue);
});

it('a native select shows the placeholder for an empty value, and the selected option when new options are loaded', async () => {
  const field = dropdown('country', '', { options: [], required: false });
  const { fixture, select } = await renderField(field, { country: [] });
  expect(getVisibleLabel(select)).toBe('forms.placeholders.select');
  fixture.componentRef.setInput('model', { country: { value: 2 } });
  // Jordan now has the index 1 but still the value 2, so the match must be by value, not by
  // position.
  field.props!.options = [jamaica, jordan];
  await fixture.whenStable();
  expect(getVisibleLabel(select)).toBe('Jordan');
});

it('a field for several options opens a modal and keeps its value if the user cancels or changes nothing', async () => {
  const onChange = vi.fn();
  const field = dropdown('countries', '', { options, multiple: true, onChange });
  const model: Model = { countries: [japan] };
  const { fixture, element } = await renderField(field, model);
  const selectInModal = async (selectedOptions?: OptionItem[]) => {
    // Must be set before the click, which opens the modal.
    modals.open.mockResolvedValue({ data: selectedOptions });
    element.querySelector('button')!.click();
    await fixture.whenStable();
  };
  await selectInModal(undefined);
  // A new list with the same option, so comparing by identity would wrongly report a change.
  await selectInModal([japan]);
  expect(onChange).not.toHaveBeenCalled();
  await selectInModal([japan, jordan]);
  expect(model['countries']).toEqual([japan, jordan]);
  expect(element.querySelector('button')!.textContent.trim()).toBe('Japan, Jordan');
});
