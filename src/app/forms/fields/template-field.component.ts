import { Component } from '@angular/core';
import { FieldType } from '@ngx-formly/core';
import { OutsideLinksDirective } from '../../common/page/outside-links.directive';

/** Displays HTML that the page creates. */
@Component({
  selector: 'app-template-field',
  imports: [OutsideLinksDirective],
  template: `<div class="velmo-field" appOutsideLinks [innerHTML]="props['template']"></div>`,
})
export class TemplateFieldComponent extends FieldType {}
