import { Component } from '@angular/core';
import { FieldType } from '@ngx-formly/core';

/** A text that the page builds; scripts in it are dropped. */
@Component({
  selector: 'app-template-field',
  template: `<div class="velmo-field" [innerHTML]="props['template']"></div>`,
})
export class TemplateFieldComponent extends FieldType {}
