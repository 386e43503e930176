import { Component, input } from '@angular/core';

/** Heading above a form. */
@Component({
  selector: 'app-form-title',
  template: '<h2 class="velmo-form-title" [attr.aria-describedby]="describedBy()">{{ formTitle() }}</h2>',
})
export class FormTitleComponent {
  readonly formTitle = input('');
  /** ID of an element that screen readers read together with the heading. */
  readonly describedBy = input<string>();
  /** Has no effect, because the heading looks the same in every state of the form. */
  readonly formState = input<unknown>();
}
