import { Directive } from '@angular/core';
import { AbstractControl } from '@angular/forms';
import type { ConfigOption } from '@ngx-formly/core';
import { hasValue } from './option-lists.service';
import type { FormField } from './form-definition';
import { ButtonFieldComponent } from './fields/button-field.component';
import { CalendarFieldComponent } from './fields/calendar-field.component';
import { HeadingFieldComponent } from './fields/heading-field.component';
import { CheckboxFieldComponent } from './fields/checkbox-field.component';
import { SelectFieldComponent } from './fields/select-field.component';
import { FileDateFieldComponent } from './fields/file-date-field.component';
import { FileFieldComponent } from './fields/file-field.component';
import { GoogleMapFieldComponent } from './fields/google-map-field.component';
import { GroupWrapper } from './fields/group.wrapper';
import { HijriCalendarFieldComponent } from './fields/hijri-calendar-field.component';
import { InputFieldComponent } from './fields/input-field.component';
import { InputMaskFieldComponent } from './fields/input-mask-field.component';
import { InputNumberFieldComponent } from './fields/input-number-field.component';
import { RadioFieldComponent } from './fields/radio-field.component';
import { RepeatSectionComponent } from './fields/repeat-section.component';
import { TemplateFieldComponent } from './fields/template-field.component';
import { TextareaFieldComponent } from './fields/textarea-field.component';
import { LAZY_FIELD_TYPES, wrappers } from './formly-config';

const maxLengthValidator = (limit: number) => ({
  [`maxNumberOfCharecters${limit}`]: ({ value }: AbstractControl) => !value || String(value).length <= limit,
});

/**
 * The list of options must exist from the start, because Formly detects no changes of properties that are added later.
 */
const withoutOptions = { props: { options: [] } };

/**
 * Validation error if a required field is empty. An option without a value, as in some submitted requests, counts as
 * empty.
 */
const requiredOptionValidator = {
  required: ({ value }: AbstractControl, { props }: FormField) => !props?.required || hasValue(value),
};

const types: ConfigOption['types'] = [
  { name: 'input', component: InputFieldComponent, wrappers },
  { name: 'textarea', component: TextareaFieldComponent, wrappers },
  { name: 'inputWithMaxSizeValidation', extends: 'input', defaultOptions: { validators: maxLengthValidator(250) } },
  {
    name: 'sentences',
    extends: 'textarea',
    defaultOptions: { props: { rows: 1 }, validators: maxLengthValidator(250) },
  },
  {
    name: 'textareaWithMaxSizeValidation',
    extends: 'textarea',
    defaultOptions: { validators: maxLengthValidator(2000) },
  },
  { name: 'inputNumber', component: InputNumberFieldComponent, wrappers, defaultOptions: { defaultValue: null } },
  { name: 'number', extends: 'inputNumber', defaultOptions: { props: { type: 'number' } } },
  { name: 'inputmask', component: InputMaskFieldComponent, wrappers },

  { name: 'picker', component: SelectFieldComponent, wrappers, defaultOptions: withoutOptions },
  {
    name: 'dropdown',
    component: SelectFieldComponent,
    wrappers,
    defaultOptions: { ...withoutOptions, validators: requiredOptionValidator },
  },
  { name: 'calendar', component: CalendarFieldComponent, wrappers },
  { name: 'hijriCalendar', component: HijriCalendarFieldComponent, wrappers },
  { name: 'checkbox', component: CheckboxFieldComponent, wrappers, defaultOptions: { props: { hideLabel: true } } },
  {
    name: 'radiobtn',
    component: RadioFieldComponent,
    wrappers,
    defaultOptions: { defaultValue: null, ...withoutOptions },
  },
  { name: 'radio', extends: 'radiobtn' },

  { name: 'file', component: FileFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },
  { name: 'fileDate', component: FileDateFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },
  { name: 'googlemap', component: GoogleMapFieldComponent, wrappers, defaultOptions: { defaultValue: [] } },

  { name: 'repeat', component: RepeatSectionComponent },
  { name: 'caption', component: HeadingFieldComponent },
  { name: 'button', component: ButtonFieldComponent },
  { name: 'template', component: TemplateFieldComponent },
];

export const lazyFieldTypes = {
  provide: LAZY_FIELD_TYPES,
  useValue: { types, wrappers: [{ name: 'group', component: GroupWrapper }] },
};

/** Provides the form field types that the sign-in page does not need, so that the app starts with less code. */
// eslint-disable-next-line @angular-eslint/directive-selector -- applies to every form
@Directive({ selector: 'app-form, app-account-form', providers: [lazyFieldTypes] })
export class LazyFieldTypesDirective {}
