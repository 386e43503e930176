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

/** Caption above, error below. */
export const wrappers = ['form-field'];

/** The field types by the names that definitions use. Most of them come with the pages that need them. */
const types: ConfigOption['types'] = [
  { name: 'emailMobile', component: EmailMobileFieldComponent, wrappers },
  { name: 'password', component: PasswordFieldComponent, wrappers },
];

export const LAZY_FIELD_TYPES = new InjectionToken<ConfigOption>('more field types');

/** Several forms may be in the document at once: pages stay there while others are opened over them. */
let fieldCount = 0;
const fieldIdExtension: FormlyExtension = { prePopulate: (field) => (field.id ??= `field-${++fieldCount}`) };

export const formConfigFactory = (translate: TranslateService): ConfigOption => ({
  validationMessages: [...validationMessages, { name: 'rejectedInput', key: '' }].map(({ name, key }) => ({
    name,
    message: (_: unknown, { formControl, props }: FormField) => {
      const { value } = formControl!;
      // what somebody has just typed comes before all else that is wrong
      const rejectedInput = formControl!.hasError('rejectedInput') ? props!.rejectedInput : undefined;
      const prefix = rejectedInput && rejectedInput.text !== value ? `${rejectedInput.text} – ` : '';
      // whoever has written too much reads how much
      const suffix = name.startsWith('maxNumber') ? ` (${value.length})` : '';
      return watchTranslation(translate, rejectedInput?.errorKey ?? key).pipe(map((text) => prefix + text + suffix));
    },
  })),
  extensions: [
    { name: 'identity', extension: fieldIdExtension },
    { name: 'condition-texts', extension: stringExpressions },
    { name: 'translate', extension: new TranslateExtension(translate) },
  ],
});

/** A field is wrong only to somebody who has seen it: one that appears after the form was sent was never touched. */
const showError = ({ formControl, field }: FieldType) =>
  !!formControl?.invalid && (formControl.touched || !!field.validation?.show);

/** The form kit with the app's field types, checks and texts. */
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
