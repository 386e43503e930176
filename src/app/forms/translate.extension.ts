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
    const props = field.props;
    if (!props?.['translate'] || props['_translated']) return;
    props['_translated'] = true;

    const { label, placeholder } = props;
    const param = props['param'] ?? '';
    const labelExpression = field.expressions?.['props.label'] as ((config: FormlyFieldConfig) => string) | undefined;
    const expressions = { ...field.expressions };
    if (labelExpression)
      expressions['props.label'] = (config) => this.translate.instant(labelExpression(config), { param });
    if (label) expressions['props.label'] = watchTranslation(this.translate, label, { param });
    if (placeholder) expressions['props.placeholder'] = watchTranslation(this.translate, placeholder);
    field.expressions = expressions;
  }
}
