import { Component, ElementRef, input, linkedSignal, output, signal, viewChild } from '@angular/core';
import { FormGroup, FormGroupDirective, ReactiveFormsModule } from '@angular/forms';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { Awaited, LoadedDirective } from '../../common/page/loaded.directive';
import { Definition, fieldsOf, FormState, Model } from '../../forms/definition';
import { endBox } from '../../forms/end-box';
import { FormComponent } from '../../forms/form.component';

/**
 * A form with its buttons, which stand in its content. It sends itself only when it is valid:
 *
 *     <app-account-form [fields]="fields" [model]="model()" (send)="submit()">
 *       <ion-button type="submit">…</ion-button>
 *     </app-account-form>
 *
 * An input in its content goes before the fields.
 */
@Component({
  selector: 'app-account-form',
  imports: [FormComponent, IonIcon, LoadedDirective, ReactiveFormsModule, TranslatePipe],
  template: `
    <form [formGroup]="form()" (ngSubmit)="submit()" (keydown.enter)="enter($event)">
      <ng-container *appLoaded="fields(); skeleton: skeleton(); keeps: true; let fields">
        <ng-content select="input" />
        <app-form [form]="form()" [fields]="fields ?? []" [model]="model()" [state]="state()" />
        @if (submitted() && form().invalid) {
          <p class="velmo-notice is-error" role="alert">
            <ion-icon name="alert-circle" aria-hidden="true" />{{ 'forms.validations.formMissingFields' | translate }}
          </p>
        }
        <ng-content />
      </ng-container>
    </form>
  `,
})
export class AccountFormComponent {
  /** A new definition is drawn with new controls, over the same model. The kit's buttons stay with their first form. */
  readonly fields = input.required<Awaited<Definition>>();
  readonly model = input.required<Model>();
  readonly state = input<FormState>({});
  /** When fields are missing, a note below the form says so: after every submit, or only after one that was sent. */
  readonly note = input<'always' | 'sent'>();
  /** Whether Enter in the last box sends. */
  readonly endsWithEnter = input(false);
  /** The kind of placeholder that stands in for a form whose choices are awaited too. */
  readonly skeleton = input('');
  readonly send = output();

  protected readonly form = linkedSignal({
    source: () => this.fields().answer(),
    computation: () => new FormGroup({}),
  });
  protected readonly submitted = signal(false);
  private readonly element = viewChild<FormGroupDirective, ElementRef<Element>>(FormGroupDirective, {
    read: ElementRef,
  });

  /** Empties the form, as if nobody had touched it. */
  reset() {
    this.submitted.set(false);
    // the page hears of it, too
    this.element()?.nativeElement.dispatchEvent(new Event('reset', { bubbles: true }));
  }

  /** Empties the boxes for passwords, as if nobody had touched them. */
  forgetPasswords() {
    const passwords = fieldsOf(this.fields().answer() ?? []).filter(({ type }) => type === 'password');
    for (const { key } of passwords) this.form().get(key)?.reset();
  }

  /** Enter sends what somebody knows by heart, such as a sign-in. Where something may be missing, only the button sends. */
  protected enter(event: Event) {
    const boxes = this.element()!.nativeElement.querySelectorAll('input');
    const isEnd = this.endsWithEnter() && event.target === boxes[boxes.length - 1];
    if (this.note() && !isEnd) endBox(event);
  }

  protected submit() {
    const { valid } = this.form();
    if (this.note() === 'always' || (valid && this.note())) this.submitted.set(true);
    if (valid) this.send.emit();
  }
}
