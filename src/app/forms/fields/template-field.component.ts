import { Component } from '@angular/core';
import { FieldType } from '@ngx-formly/core';
import { HtmlLinksDirective } from '../../common/page/outside-links.directive';

/** Form element that displays HTML from the form definition. */
@Component({
  selector: 'app-template-field',
  imports: [HtmlLinksDirective],
  template: `<div class="velmo-field" appOutsideLinks [innerHTML]="props['template']"></div>`,
})
export class TemplateFieldComponent extends FieldType {}
