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
    if (!field.props?.['translate']) return;
    // Formly calls this method again when it rebuilds the form. By then the label is a text, not a translation key.
    field.props['translate'] = false;
    field.expressions = { ...field.expressions, ...this.createTextExpressions(field) };
  }

  /** Creates the expressions for the translated label and placeholder of a field. */
  private createTextExpressions({ props = {}, expressions }: FormlyFieldConfig) {
    const textExpressions: NonNullable<FormlyFieldConfig['expressions']> = {};
    // If the label depends on the values of the form, its key is a function in `expressions`.
    const labelKey = (expressions?.['props.label'] as GetLabelKey | undefined) ?? props.label;
    // `param` replaces "{{param}}" in the label, for example by the accepted file types.
    const labelParams = { param: props['param'] ?? '' };
    if (labelKey) textExpressions['props.label'] = this.translateLabel(labelKey, labelParams);
    if (props.placeholder) textExpressions['props.placeholder'] = watchTranslation(this.translate, props.placeholder);
    return textExpressions;
  }

  /** Returns an expression for the translated label. The translation key can depend on the values of the form. */
  private translateLabel(labelKey: string | GetLabelKey, params: InterpolationParameters) {
    if (typeof labelKey === 'string') return watchTranslation(this.translate, labelKey, params);
    return (field: FormlyFieldConfig) => this.translate.instant(labelKey(field), params);
  }
}
