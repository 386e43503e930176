import { Component, input } from '@angular/core';

/** Heading above a form. */
@Component({
  selector: 'app-form-title',
  template: '<h2 class="velmo-form-title" [attr.aria-describedby]="describedBy()">{{ formTitle() }}</h2>',
})
export class FormTitleComponent {
  readonly formTitle = input('');
  /** ID of the element that describes the heading to screen readers. */
  readonly describedBy = input<string>();
  /** Unused, because the heading looks the same in every state of the form. */
  readonly formState = input<unknown>();
}
