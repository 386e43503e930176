import { Component } from '@angular/core';
import { FieldType } from '@ngx-formly/core';
import { OutsideTextDirective } from '../../common/page/outside-text.directive';

/** A text that the page builds. */
@Component({
  selector: 'app-template-field',
  imports: [OutsideTextDirective],
  template: `<div class="velmo-field" [appOutsideText]="props['template']"></div>`,
})
export class TemplateFieldComponent extends FieldType {}
