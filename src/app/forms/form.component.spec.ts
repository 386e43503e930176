import { Component, signal } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService, TranslateLoader, TranslateService } from '@ngx-translate/core';
import { NEVER } from 'rxjs';
import ar from '../../../public/assets/i18n/ar.json';
import en from '../../../public/assets/i18n/en.json';
import { OptionItem } from '../api/shared';
import {
  FormDefinition,
  FormState,
  hint,
  isPreview,
  Model,
  password,
  radios,
  repeat,
  row,
  text,
} from './form-definition';
import { FormFieldsModule } from './form-fields.module';

@Component({
  imports: [FormFieldsModule],
  template: `
    <form [formGroup]="form">
      <app-form [form]="form" [fields]="fields()" [model]="model()" [state]="state()" />
    </form>
  `,
})
class Page {
  readonly form = new FormGroup({});
  readonly fields = signal<FormDefinition>([]);
  readonly model = signal<Model>({});
  readonly state = signal<FormState>({});
}

describe('FormComponent', () => {
  let fixture: ComponentFixture<Page>;
  let page: Page;
  let translate: TranslateService;

  beforeEach(() => {
    const loader = { provide: TranslateLoader, useValue: { getTranslation: () => NEVER } };
    TestBed.configureTestingModule({ providers: [provideTranslateService({ loader })] });
    translate = TestBed.inject(TranslateService);
    translate.setTranslation('en', en);
    translate.setTranslation('ar', ar);
    translate.use('en');
  });

  const renderForm = async (fields: FormDefinition, model: Model = {}, state: FormState = {}) => {
    fixture = TestBed.createComponent(Page);
    fixture.autoDetectChanges();
    page = fixture.componentInstance;
    page.fields.set(fields);
    page.model.set(model);
    page.state.set(state);
    await fixture.whenStable();
  };

  const element = () => fixture.nativeElement as HTMLElement;
  const input = (label: string) => element().querySelector<HTMLInputElement>(`input[aria-label^="${label}"]`);
  const type = async (label: string, value: string) => {
    const field = input(label)!;
    field.value = value;
    field.dispatchEvent(new Event('input'));
    field.dispatchEvent(new Event('blur'));
    await fixture.whenStable();
  };

  it('turns off autofill unless the field sets an autocomplete option', async () => {
    await renderForm([text('number', 'Identity'), text('name', 'Name', { autocomplete: 'name' })]);
    expect([input('Identity')!.autocomplete, input('Name')!.autocomplete]).toEqual(['off', 'name']);
  });

  it('does not change the text in an input while the user types', async () => {
    await renderForm([text('city', 'City')]);
    const box = input('City')!;
    box.value = 'Abu ';
    box.dispatchEvent(new Event('input'));
    page.form.patchValue({ city: 'Abu' });
    expect([box.value, page.model()['city']]).toEqual(['Abu ', 'Abu']);
  });

  it('loads the missing options of a radio field when the user clicks it, even if the selected option is known', async () => {
    const choices = ['Visit', 'Residence'].map((label) => new OptionItem({ value: label, label }));
    const field = radios('visa', 'Visa', { options: choices.slice(0, 1) });
    const reloadOptions = async () => {
      Object.assign(field.props!, { options: choices, reloadOptions: undefined });
      return 'loaded';
    };
    Object.assign(field.props!, { reloadOptions });
    await renderForm([field], { visa: 'Visit' });
    const button = element().querySelector('button')!;
    expect(button.textContent.trim()).toBe('Visit');
    button.click();
    await fixture.whenStable();
    const offered = [...element().querySelectorAll<HTMLInputElement>('input[type=radio]')];
    expect(offered.map(({ checked }) => checked)).toEqual([false, true]);
  });

  describe('with a conditional field', () => {
    const fields = () => [
      row([
        text('language', 'forms.labels.language'),
        text('other', 'forms.labels.otherLanguages', { hide: (_, model) => model['language'] !== 'other' }),
      ]),
    ];

    it('clears the value of the field when it becomes hidden', async () => {
      await renderForm(fields(), { language: 'other', other: 'Urdu' });
      expect(input('Specify Languages')!.value).toBe('Urdu');

      await type('Language', 'en');

      expect(input('Specify Languages')).toBeNull();
      expect(page.model()).toEqual({ language: 'en' });
      expect(page.form.valid).toBe(true);
    });

    it('keeps the loaded value of the field if it is hidden from the start', async () => {
      await renderForm(fields(), { language: 'en', other: 'Urdu' });
      await type('Language', 'ar');
      page.model.update((model) => ({ ...model, more: 1 }));
      await fixture.whenStable();
      await type('Language', 'fr');

      expect(page.model()).toEqual({ language: 'fr', other: 'Urdu', more: 1 });
      expect(page.form.valid).toBe(true);
    });
  });

  it('shows the former language until the new translations are loaded', async () => {
    translate.use('fr');
    await renderForm([text('city', 'forms.labels.city', { placeholder: 'forms.labels.search' })]);
    await type('City', '');
    expect(element().textContent).toMatch(/City.*Required field/);
    expect(input('City')!.placeholder).toBe('Search');
    translate.use('ar');
    await fixture.whenStable();
    expect(element().textContent).toMatch(/المدينة.*المطلوب/);
  });

  it('shows no validation error in a field that appears after an invalid submit', async () => {
    Element.prototype.scrollIntoView = vi.fn();
    await renderForm([
      row([
        text('language', 'forms.labels.language'),
        text('other', 'forms.labels.otherLanguages', { hide: (_, model) => model['language'] !== 'other' }),
      ]),
    ]);
    const send = async () => {
      element().querySelector('form')!.dispatchEvent(new Event('submit'));
      await fixture.whenStable();
      return [...element().querySelectorAll('.velmo-invalid .velmo-caption')].map(({ textContent }) =>
        textContent.trim(),
      );
    };
    expect(await send()).toEqual(['Language\u00a0*']);

    await type('Language', 'other');
    expect(input('Specify Languages')!.getAttribute('aria-invalid')).toBe('false');
    expect(await send()).toEqual(['Specify Languages(Others)\u00a0*']);
  });

  it('evaluates conditions again when the form state is replaced or changed in place', async () => {
    const state = { locked: false, hidden: false };
    await renderForm(
      [
        row([text('name', 'forms.labels.name', { disabled: (s) => s['locked'] })]),
        row([text('city', 'forms.labels.city')], { hide: (s) => s['hidden'] }),
      ],
      { name: 'Maryam', city: 'Karsa' },
      state,
    );
    state.locked = true;
    await fixture.whenStable();
    expect(input('Name')!.disabled).toBe(true);

    page.state.set({ locked: false, hidden: true });
    await fixture.whenStable();
    expect(input('Name')!.disabled).toBe(false);
    expect(input('City')).toBeNull();
    expect(page.model()).toEqual({ name: 'Maryam' });
  });

  it('translates labels, hints and validation errors when the language changes', async () => {
    await renderForm([row([hint('forms.labels.maxFileSize'), text('name', 'forms.labels.name')])]);
    await type('Name', '');
    expect(element().textContent).toContain('Required field');

    translate.use('ar');
    await fixture.whenStable();
    expect(input('الاسم')).not.toBeNull();
    expect(element().textContent).toContain('الحقل المطلوب');
    expect(element().textContent).toContain(ar.forms.labels.maxFileSize);
  });

  it('shows the error below the second field if a validator compares two fields', async () => {
    await renderForm(
      [
        row([password('password', 'forms.labels.password')]),
        row([password('confirmPassword', 'forms.labels.confirmPassword')], { validators: ['passwordMatch'] }),
      ],
      { password: 'Aa1!aaaa', confirmPassword: 'Aa1!' },
    );
    await type('Confirm', 'Aa1!a');
    expect(page.form.valid).toBe(false);
    expect(input('Confirm')!.closest('.velmo-field')!.textContent).toContain("The passwords don't match.");

    await type('Password', 'Aa1!a');
    expect(page.form.valid).toBe(true);
    expect(element().querySelector('.velmo-error')).toBeNull();
  });

  it('announces each unmet rule of a new password only once, as a hint or as the validation error', async () => {
    await renderForm([
      row([password('password', 'forms.labels.password', { validators: ['passwordStrengthUpperCase'] })]),
    ]);
    const heard = () =>
      input('Password')!
        .getAttribute('aria-describedby')!
        .split(' ')
        .flatMap((id) => [...document.getElementById(id)!.querySelectorAll('li:not([aria-hidden]), ion-icon + *')])
        .map((told) => told.textContent.trim());
    expect(heard()).toHaveLength(5);
    await type('Password', 'Aa1');
    const { passwordStrengthSpecialCase, passwordStrengthMinLength } = en.forms.validations;
    expect(heard()).toEqual([passwordStrengthSpecialCase, passwordStrengthMinLength]);
  });

  it('does not compare two fields if the second is disabled', async () => {
    const end = (disabled: boolean) => [
      row([text('activityStartDate', ''), text('activityEndDate', '', { disabled })], {
        validators: ['checkStartEndDate'],
      }),
    ];
    const dates = { activityStartDate: '2026-03-02', activityEndDate: '2026-03-01' };
    await renderForm(end(false), { ...dates });
    expect(page.form.valid).toBe(false);
    await renderForm(end(true), { ...dates });
    expect(page.form.valid).toBe(true);
  });

  it('disables a field if the condition of its row or its own condition is true', async () => {
    const fields = [
      text('always', 'forms.labels.name', { disabled: true }),
      text('city', 'forms.labels.city', { disabled: (_, model) => !model['always'] }),
      text('plain', 'forms.labels.address'),
    ];
    const locked = () => ['Name', 'City', 'Address'].map((label) => input(label)!.disabled);
    await renderForm([row(fields, { disabled: isPreview })], { always: 'yes' }, { viewForm: true });
    expect(locked()).toEqual([true, true, true]);

    page.state.set({ viewForm: false });
    await fixture.whenStable();
    expect(locked()).toEqual([true, false, false]);
  });

  it('evaluates string expressions in a form definition from a JSON file', async () => {
    const file = JSON.stringify([
      {
        fieldGroup: [
          { key: 'kind', type: 'input', props: { label: 'Kind' } },
          {
            key: 'name',
            type: 'input',
            props: { label: 'Name' },
            expressions: { hide: 'model.kind != 2', 'props.required': 'formState.strict' },
          },
        ],
      },
    ]);
    await renderForm(JSON.parse(file), { kind: '1' }, { strict: true });
    expect(input('Name')).toBeNull();
    await type('Kind', '2');
    expect(input('Name')!.required).toBe(true);
    expect(page.form.valid).toBe(false);
  });

  it('dispatches an input event when the user removes a row', async () => {
    const heard = vi.fn();
    await renderForm([repeat('jobs', 'Jobs', 4, [text('job', 'Job')])], {
      jobs: [{ job: 'Tutor' }, { job: 'Writer' }],
    });
    element().addEventListener('input', heard);
    element().querySelectorAll('ion-button')[1].click();
    expect(page.model()['jobs']).toEqual([{ job: 'Tutor' }]);
    expect(heard).toHaveBeenCalledOnce();
  });
});
