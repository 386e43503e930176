import { Component } from '@angular/core';
import { FieldType } from '@ngx-formly/core';
import { OutsideLinksDirective } from '../../common/page/outside-links.directive';

/** A text that the page builds. */
@Component({
  selector: 'app-template-field',
  imports: [OutsideLinksDirective],
  template: `<div class="velmo-field" appOutsideLinks [innerHTML]="props['template']"></div>`,
})
export class TemplateFieldComponent extends FieldType {}
