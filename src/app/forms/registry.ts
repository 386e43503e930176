import { inject, InjectionToken } from '@angular/core';
import { ConfigOption, FieldType, FORMLY_CONFIG, FormlyExtension, provideFormlyCore } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';
import { map } from 'rxjs';
import { EmailMobileFieldComponent } from './fields/email-mobile-field.component';
import { FormFieldWrapper } from './fields/form-field.wrapper';
import { PasswordFieldComponent } from './fields/password-field.component';
import type { FormField } from './definition';
import { conditionTexts } from './expressions';
import { translated, TranslateExtension } from './translate.extension';
import { messages, validators } from './validators';

/** Caption above, error below. */
export const wrappers = ['form-field'];

/** The field types by the names that definitions use. Most of them come with the pages that need them. */
const types: ConfigOption['types'] = [
  { name: 'emailMobile', component: EmailMobileFieldComponent, wrappers },
  { name: 'password', component: PasswordFieldComponent, wrappers },
];

export const MORE_TYPES = new InjectionToken<ConfigOption>('more field types');

/** Several forms may be in the document at once: pages stay there while others are opened over them. */
let drawn = 0;
const identity: FormlyExtension = { prePopulate: (field) => (field.id ??= `field-${++drawn}`) };

export const formConfigFactory = (translate: TranslateService): ConfigOption => ({
  validationMessages: [...messages, { name: 'refused', key: '' }].map(({ name, key }) => ({
    name,
    message: (_: unknown, { formControl, props }: FormField) => {
      const { value } = formControl!;
      // what somebody has just typed comes before all else that is wrong
      const refused = formControl!.hasError('refused') ? props!.refused : undefined;
      const before = refused && refused.text !== value ? `${refused.text} – ` : '';
      // whoever has written too much reads how much
      const behind = name.startsWith('maxNumber') ? ` (${value.length})` : '';
      return translated(translate, refused?.reason ?? key).pipe(map((text) => before + text + behind));
    },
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
    wrappers: [{ name: 'form-field', component: FormFieldWrapper }],
    extras: { lazyRender: true, resetFieldOnHide: true, showError },
  }),
  { provide: FORMLY_CONFIG, multi: true, useFactory: () => inject(MORE_TYPES, { optional: true }) ?? {} },
  { provide: FORMLY_CONFIG, multi: true, useFactory: formConfigFactory, deps: [TranslateService] },
];
