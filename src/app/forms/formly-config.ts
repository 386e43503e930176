import { inject, InjectionToken } from '@angular/core';
import { ConfigOption, FieldType, FORMLY_CONFIG, FormlyExtension, provideFormlyCore } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';
import { map } from 'rxjs';
import { EmailMobileFieldComponent } from './fields/email-mobile-field.component';
import { FormFieldWrapper } from './fields/form-field.wrapper';
import { PasswordFieldComponent } from './fields/password-field.component';
import type { FormField } from './form-definition';
import { stringExpressions } from './expressions';
import { TranslateExtension, watchTranslation } from './translate.extension';
import { validationMessages, validators } from './validators';

/** The Formly wrapper that shows the label above a field and the validation error below. */
export const wrappers = ['form-field'];

/** The field types that are needed at the start of the app. Pages with larger forms add `lazyFieldTypes`. */
const types: ConfigOption['types'] = [
  { name: 'emailMobile', component: EmailMobileFieldComponent, wrappers },
  { name: 'password', component: PasswordFieldComponent, wrappers },
];

export const LAZY_FIELD_TYPES = new InjectionToken<ConfigOption>('more field types');

/**
 * Number of fields in all forms so far. Gives each field a unique element ID, because Ionic keeps the forms of earlier
 * pages in the document.
 */
let fieldCount = 0;
const fieldIdExtension: FormlyExtension = { prePopulate: (field) => (field.id ??= `field-${++fieldCount}`) };

/** Returns the length of a text that is too long, for the end of its error message. Empty for all other errors. */
const getLengthInBrackets = (errorName: string, { formControl }: FormField) =>
  errorName.startsWith('maxNumber') ? ` (${formControl!.value.length})` : '';

/** Creates the part of the Formly configuration that needs the translations. */
export const formConfigFactory = (translate: TranslateService): ConfigOption => ({
  validationMessages: validationMessages.map(({ name, key }) => ({
    name,
    message: (_: unknown, field: FormField) =>
      watchTranslation(translate, key).pipe(map((message) => message + getLengthInBrackets(name, field))),
  })),
  extensions: [
    { name: 'identity', extension: fieldIdExtension },
    { name: 'condition-texts', extension: stringExpressions },
    { name: 'translate', extension: new TranslateExtension(translate) },
  ],
});

/** Whether a field shows its validation error: only after the user has left the field or submitted the form. */
const showError = ({ formControl, field }: FieldType) =>
  !!formControl?.invalid && (formControl.touched || !!field.validation?.show);

/** Provides Formly with the field types, validators and error messages of the app. */
export const provideFormlyConfig = () => [
  provideFormlyCore({
    types,
    validators,
    wrappers: [{ name: 'form-field', component: FormFieldWrapper }],
    extras: { lazyRender: true, resetFieldOnHide: true, showError },
  }),
  { provide: FORMLY_CONFIG, multi: true, useFactory: () => inject(LAZY_FIELD_TYPES, { optional: true }) ?? {} },
  { provide: FORMLY_CONFIG, multi: true, useFactory: formConfigFactory, deps: [TranslateService] },
];
