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

type GetLabelKey = (field: FormlyFieldConfig) => string;

/** Formly extension that translates the labels and placeholders of fields. */
export class TranslateExtension implements FormlyExtension {
  constructor(private readonly translate: TranslateService) {}

  /** Replaces the translation keys of a field with expressions that return the text in the current language. */
  prePopulate(field: FormlyFieldConfig) {
    const { props, expressions } = field;
    if (!props?.['translate']) return;
    // Formly calls this method again when it rebuilds the form. By then the label is a text, not a translation key.
    props['translate'] = false;
    field.expressions = { ...expressions };
    const labelKey = (expressions?.['props.label'] as GetLabelKey | undefined) ?? props.label;
    if (labelKey) field.expressions['props.label'] = this.translateLabel(labelKey, { param: props['param'] ?? '' });
    if (props.placeholder) field.expressions['props.placeholder'] = watchTranslation(this.translate, props.placeholder);
  }

  /** Returns an expression for the translated label. The translation key can depend on the values of the form. */
  private translateLabel(labelKey: string | GetLabelKey, params: InterpolationParameters) {
    if (typeof labelKey === 'string') return watchTranslation(this.translate, labelKey, params);
    return (field: FormlyFieldConfig) => this.translate.instant(labelKey(field), params);
  }
}
