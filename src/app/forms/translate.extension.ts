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

  prePopulate(field: FormlyFieldConfig) {
    const { props } = field;
    if (!props?.['translate'] || props['_translated']) return;
    // Formly calls this method again when it rebuilds the form. By then the label is already translated.
    props['_translated'] = true;

    const labelParams = { param: props['param'] ?? '' };
    const expressions = { ...field.expressions };
    const getLabelKey = expressions['props.label'] as ((config: FormlyFieldConfig) => string) | undefined;
    if (getLabelKey) expressions['props.label'] = (config) => this.translate.instant(getLabelKey(config), labelParams);
    if (props.label) expressions['props.label'] = watchTranslation(this.translate, props.label, labelParams);
    if (props.placeholder) expressions['props.placeholder'] = watchTranslation(this.translate, props.placeholder);
    field.expressions = expressions;
  }
}
