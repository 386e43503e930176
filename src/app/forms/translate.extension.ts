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
    field.expressions = {
      ...field.expressions,
      ...(label && { 'props.label': this.translate.stream(label, { param: props['param'] ?? '' }) }),
      ...(placeholder && { 'props.placeholder': this.translate.stream(placeholder) }),
    };
  }
}
