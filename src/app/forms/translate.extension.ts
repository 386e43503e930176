import { FormlyExtension, FormlyFieldConfig } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';

/** Turns the text keys of captions and placeholders into texts that follow the language. */
export class TranslateExtension implements FormlyExtension {
  constructor(private readonly translate: TranslateService) {}

  prePopulate(field: FormlyFieldConfig) {
    const props = field.props;
    if (!props?.['translate'] || props['_translated']) return;
    props['_translated'] = true;

    const { label, placeholder } = props;
    const param = props['param'] ?? '';
    const changing = field.expressions?.['props.label'] as ((of: FormlyFieldConfig) => string) | undefined;
    field.expressions = {
      ...field.expressions,
      ...(changing && { 'props.label': (of) => this.translate.instant(changing(of), { param }) }),
      ...(label && { 'props.label': this.translate.stream(label, { param }) }),
      ...(placeholder && { 'props.placeholder': this.translate.stream(placeholder) }),
    };
  }
}
