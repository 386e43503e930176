import { Component, input } from '@angular/core';

/** The line that names the form of a page. */
@Component({
  selector: 'app-form-title',
  template: '<h2 class="velmo-form-title" [attr.aria-describedby]="describedBy()">{{ formTitle() }}</h2>',
})
export class FormTitleComponent {
  readonly formTitle = input('');
  /** The identifier of what is read along with it. */
  readonly describedBy = input<string>();
  /** The line is the same in every state of the form. */
  readonly formState = input<unknown>();
}
