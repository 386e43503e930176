import { FormlyExtension, FormlyFieldConfig } from '@ngx-formly/core';
import { InterpolationParameters, TranslateService } from '@ngx-translate/core';
import { map, Observable, startWith } from 'rxjs';

/** Emits the translation of a key, and emits again when the language changes. */
export const watchTranslation = (
  translate: TranslateService,
  key: string,
  params?: InterpolationParameters,
): Observable<string> =>
  translate.onLangChange.pipe(
    startWith(undefined),
    map(() => translate.instant(key, params)),
  );

/** Formly extension that translates the labels and placeholders of fields. */
export class TranslateExtension implements FormlyExtension {
  constructor(private readonly translate: TranslateService) {}

  /** Replaces the translation keys of a field with expressions that return the text in the current language. */
  prePopulate(field: FormlyFieldConfig) {
    const { props } = field;
    if (!props?.['translate']) return;
    // Formly calls this method again when it rebuilds the form. By then the label is a text, not a translation key.
    props['translate'] = false;

    const { label, placeholder, param = '' } = props;
    const expressions = { ...field.expressions };
    // A function if the translation key of the label depends on the values of the form.
    const getLabelKey = expressions['props.label'];
    if (typeof getLabelKey === 'function') {
      expressions['props.label'] = (config) => this.translate.instant(getLabelKey(config), { param });
    } else if (label) {
      expressions['props.label'] = watchTranslation(this.translate, label, { param });
    }
    if (placeholder) expressions['props.placeholder'] = watchTranslation(this.translate, placeholder);
    field.expressions = expressions;
  }
}
