import { AbstractControl } from '@angular/forms';
import { ConfigOption, FieldType, FORMLY_CONFIG, FormlyExtension, provideFormlyCore } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';
import { map } from 'rxjs';
import { ButtonFieldComponent } from './fields/button-field.component';
import { CalendarFieldComponent } from './fields/calendar-field.component';
import { CaptionFieldComponent } from './fields/caption-field.component';
import { CheckboxFieldComponent } from './fields/checkbox-field.component';
import { DropdownFieldComponent } from './fields/dropdown-field.component';
import { EmailMobileFieldComponent } from './fields/email-mobile-field.component';
import { FileDateFieldComponent } from './fields/file-date-field.component';
import { FileFieldComponent } from './fields/file-field.component';
import { FormFieldWrapper } from './fields/form-field.wrapper';
import { GoogleMapFieldComponent } from './fields/google-map-field.component';
import { GroupWrapper } from './fields/group.wrapper';
import { HijriCalendarFieldComponent } from './fields/hijri-calendar-field.component';
import { InputFieldComponent } from './fields/input-field.component';
import { InputMaskFieldComponent } from './fields/input-mask-field.component';
import { InputNumberFieldComponent } from './fields/input-number-field.component';
import { PasswordFieldComponent } from './fields/password-field.component';
import { PickerFieldComponent } from './fields/picker-field.component';
import { RadioFieldComponent } from './fields/radio-field.component';
import { RepeatSectionComponent } from './fields/repeat-section.component';
import { TemplateFieldComponent } from './fields/template-field.component';
import { TextareaFieldComponent } from './fields/textarea-field.component';
import { isMade } from './choice-lists.service';
import type { FormField } from './definition';
import { conditionTexts } from './expressions';
import { translated, TranslateExtension } from './translate.extension';
import { messages, validators } from './validators';

/** Caption above, error below. */
const wrappers = ['form-field'];

const atMost = (limit: number) => ({
  [`maxNumberOfCharecters${limit}`]: ({ value }: AbstractControl) => !value || String(value).length <= limit,
});

const isNumber = { numberOnlyValidation: ({ value }: AbstractControl) => !Number.isNaN(Number(value ?? 0)) };

/** Pages fill the list; the kit only notices a change of what was there from the start. */
const choices = { props: { options: [] } };

/** A request may hold a choice without a value, which is none. */
const isChosen = { required: ({ value }: AbstractControl, { props }: FormField) => !props?.required || isMade(value) };

/** The field types by the names that definitions use. */
const types: ConfigOption['types'] = [
  { name: 'input', component: InputFieldComponent, wrappers },
  { name: 'textarea', component: TextareaFieldComponent, wrappers },
  { name: 'number', extends: 'input', defaultOptions: { props: { type: 'number' }, validators: isNumber } },
  { name: 'inputWithMaxSizeValidation', extends: 'input', defaultOptions: { validators: atMost(250) } },
  { name: 'sentences', extends: 'textarea', defaultOptions: { props: { rows: 1 }, validators: atMost(250) } },
  { name: 'textareaWithMaxSizeValidation', extends: 'textarea', defaultOptions: { validators: atMost(2000) } },
  { name: 'emailMobile', component: EmailMobileFieldComponent, wrappers },
  { name: 'inputNumber', component: InputNumberFieldComponent, wrappers, defaultOptions: { defaultValue: null } },
  { name: 'inputmask', component: InputMaskFieldComponent, wrappers },
  { name: 'password', component: PasswordFieldComponent, wrappers },

  { name: 'picker', component: PickerFieldComponent, wrappers, defaultOptions: choices },
  {
    name: 'dropdown',
    component: DropdownFieldComponent,
    wrappers,
    defaultOptions: { defaultValue: [], ...choices, validators: isChosen },
  },
  { name: 'calendar', component: CalendarFieldComponent, wrappers },
  { name: 'hijriCalendar', component: HijriCalendarFieldComponent, wrappers },
  { name: 'checkbox', component: CheckboxFieldComponent, wrappers, defaultOptions: { props: { hideLabel: true } } },
  { name: 'radiobtn', component: RadioFieldComponent, wrappers, defaultOptions: { defaultValue: null, ...choices } },
  { name: 'radio', extends: 'radiobtn' },

  { name: 'file', component: FileFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },
  { name: 'fileDate', component: FileDateFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },
  { name: 'googlemap', component: GoogleMapFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },

  { name: 'repeat', component: RepeatSectionComponent },
  { name: 'caption', component: CaptionFieldComponent },
  { name: 'button', component: ButtonFieldComponent },
  { name: 'template', component: TemplateFieldComponent },
];

/** Several forms may be in the document at once: pages stay there while others are opened over them. */
let drawn = 0;
const identity: FormlyExtension = { prePopulate: (field) => (field.id ??= `field-${++drawn}`) };

export const formConfigFactory = (translate: TranslateService): ConfigOption => ({
  validationMessages: messages.map(({ name, key }) => ({
    name,
    // whoever has written too much reads how much
    message: (_: unknown, { formControl }: FormField) =>
      translated(translate, key).pipe(
        map((text) => (name.startsWith('maxNumber') ? `${text} (${formControl!.value.length})` : text)),
      ),
  })),
  extensions: [
    { name: 'identity', extension: identity },
    { name: 'condition-texts', extension: conditionTexts },
    { name: 'translate', extension: new TranslateExtension(translate) },
  ],
});

/** A field is wrong only to somebody who has seen it: one that appears after the form was sent was never touched. */
const showError = ({ formControl, field }: FieldType) =>
  !!formControl?.invalid && (formControl.touched || !!field.validation?.show);

/** The form kit with the app's field types, checks and texts. */
export const provideForms = () => [
  provideFormlyCore({
    types,
    validators,
    wrappers: [
      { name: 'form-field', component: FormFieldWrapper },
      { name: 'group', component: GroupWrapper },
    ],
    extras: { lazyRender: true, resetFieldOnHide: true, showError },
  }),
  { provide: FORMLY_CONFIG, multi: true, useFactory: formConfigFactory, deps: [TranslateService] },
];
