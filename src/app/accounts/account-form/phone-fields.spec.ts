/*
 * Renders the phone fields of the real form definitions and checks which spellings they accept and
 * which value ends up in the form control. A small host component supplies an empty form group,
 * and the rendered form adds the controls to it. Each test renders one form, types the same text
 * into all of its phone inputs and then reads the controls.
 */
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import newMemberForm from '../../../../public/assets/forms/add-new-content.json';
import profileForm from '../../../../public/assets/forms/edit-profile-form.json';
import registrationForm from '../../../../public/assets/forms/register.json';
import { FormDefinition, getDataFields } from '../../forms/form-definition';
import { FormFieldsModule } from '../../forms/form-fields.module';

@Component({
  imports: [FormFieldsModule],
  template: `<form [formGroup]="form"><app-form [form]="form" [fields]="fields()" [model]="{}" /></form>`,
})
class PhoneFieldsComponent {
  readonly form = new FormGroup({});
  readonly fields = signal<FormDefinition>([]);
}

/**
 * Selects the fields by the end of their key, ignoring case. Dropping `expressions` and `hide`
 * makes fields visible that otherwise depend on other answers. The clone protects the imported
 * JSON, because two tests use the registration form.
 */
const getPhoneFields = (form: unknown) =>
  getDataFields(structuredClone(form) as FormDefinition)
    .filter(({ key }) => /mobileNumber$/i.test(key))
    .map(({ expressions: _, hide: __, ...field }) => field);

/** Renders the phone fields of a form. Returns a function that enters a number into all of them. */
async function renderPhoneFields(form: unknown) {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(PhoneFieldsComponent);
  const { form: group, fields } = fixture.componentInstance;
  fields.set(getPhoneFields(form));
  // The inputs exist only after this wait, so the query for them must come later.
  await fixture.whenStable();
  const inputs = [...(fixture.nativeElement as HTMLElement).querySelectorAll('input')];

  const enterPhoneNumber = async (text: string) => {
    for (const input of inputs) {
      input.value = text;
      input.dispatchEvent(new Event('input'));
      input.dispatchEvent(new Event('blur'));
    }
    await fixture.whenStable();
    // Follows the order of the field definitions, so callers can tell the controls apart by
    // position. A field that was not rendered has no control in the group.
    return fields().map(({ key }) => group.get(String(key))!);
  };
  return { inputs, enterPhoneNumber };
}

describe('Account forms', () => {
  it.each([
    ['registration', registrationForm, 3],
    ['profile', profileForm, 2],
    ['new member', newMemberForm, 1],
  ])('accept each common spelling of a phone number: %s', async (_, form, fieldCount) => {
    const { inputs, enterPhoneNumber } = await renderPhoneFields(form);
    expect(inputs).toHaveLength(fieldCount);

    // A number with a country code gets the prefix 00, with or without a plus sign. A local number
    // keeps its leading 0 and only loses its separators: "050-123-4567" becomes "0501234567".
    for (const [text, value] of [
      ['+971 50 123 4567', '00971501234567'],
      ['+971501234567', '00971501234567'],
      ['971501234567', '00971501234567'],
      ['050 123 4567', '0501234567'],
      ['050-123-4567', '0501234567'],
    ]) {
      const controls = await enterPhoneNumber(text);
      const results = controls.map((control) => [control.valid, control.value]);
      // Compares all fields at once, so a single field that rejects the spelling or stores another
      // value fails the test.
      expect(results).toEqual(Array(fieldCount).fill([true, value]));
    }
  });

  it('accept a foreign phone number only from an individual who registers', async () => {
    const { enterPhoneNumber } = await renderPhoneFields(registrationForm);
    // Relies on the order in the registration form: the individual's phone field comes first,
    // followed by the two of organisations.
    const [individual, ...organisation] = await enterPhoneNumber('+44 7700 900123');
    expect([individual.valid, individual.value]).toEqual([true, '00447700900123']);
    expect(organisation.map(({ valid }) => valid)).toEqual([false, false]);
  });
});
