/*
 * Renders the same form in one of four variants, which the developer selects with the buttons at
 * the top. The signal `view` holds everything that `app-form` needs for a variant, and a click
 * replaces it as a whole. The signal `model` goes the other way: it receives the values that the
 * form emits and is only printed as JSON below the form. The header switches the language and the
 * theme, so that each variant can be checked in both directions and with other colors.
 */
import { JsonPipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { IonApp, IonButton, IonContent, IonHeader } from '@ionic/angular';
import { LanguageService } from '../app/common/language.service';
import { SettingsService } from '../app/common/settings.service';
import { FormFieldsModule } from '../app/forms/form-fields.module';
import { FormService } from '../app/forms/form.service';
import { createFields, createModel, optionsByField } from './every-field';

/**
 * The type of the variants is derived from this list. A new name also gets a button, but its
 * behavior has to be added in `createFormVariant`.
 */
const variants = ['empty', 'filled', 'locked', 'in error'] as const;
type FormVariant = (typeof variants)[number];

/**
 * Shows all types of form fields to developers: empty, filled, disabled and with validation errors. The released app
 * does not contain this page.
 */
@Component({
  selector: 'app-root',
  imports: [FormFieldsModule, IonApp, IonButton, IonContent, IonHeader, JsonPipe],
  template: `
    <ion-app>
      <div class="ion-page" id="ion-view-container-root">
        <ion-header>
          <div class="velmo-bar velmo-on-dark">
            <h1 class="velmo-bar-title">Fields</h1>
            <ion-button fill="clear" (click)="language.setLang(language.getCurrentLang() === 'ar' ? 'en' : 'ar')">
              العربية / English
            </ion-button>
            <ion-button fill="clear" (click)="settings.toggleTheme()">Theme</ion-button>
          </div>
        </ion-header>
        <ion-content>
          <nav class="velmo-action">
            @for (variant of variants; track variant) {
              <ion-button [fill]="view().name === variant ? 'solid' : 'clear'" (click)="showFormVariant(variant)">{{
                variant
              }}</ion-button>
            }
          </nav>
          @let now = view();
          <form class="velmo-page" [attr.aria-label]="now.name" [formGroup]="now.form">
            <app-form
              [form]="now.form"
              [fields]="now.fields"
              [model]="now.model"
              [state]="now.state"
              (modelChange)="model.set($event)"
            />
            <pre dir="ltr">{{ model() | json }}</pre>
          </form>
        </ion-content>
      </div>
    </ion-app>
  `,
  styles: 'pre { overflow-wrap: anywhere; white-space: pre-wrap; }',
})
export class GalleryComponent {
  protected readonly language = inject(LanguageService);
  protected readonly settings = inject(SettingsService);
  /**
   * Must stay above `view`: fields are initialized in order, and the initial value of `view`
   * already calls `createFormVariant`, which uses this service.
   */
  private readonly forms = inject(FormService);

  /**
   * Makes the constant of the module available to the template.
   */
  protected readonly variants = variants;
  protected readonly view = signal(this.createFormVariant('empty'));
  /** The current values of the form. */
  protected readonly model = signal({});

  protected showFormVariant(variant: FormVariant) {
    this.view.set(this.createFormVariant(variant));
  }

  /**
   * Creates new fields, values and controls on each call, so edits and touched controls of the
   * previous variant do not carry over.
   */
  private createFormVariant(variant: FormVariant) {
    const fields = createFields();
    // Assigns the options by field name before the fields reach the template.
    for (const [key, options] of Object.entries(optionsByField)) this.forms.setDropdownValue(fields, key, options);
    const hasValues = variant === 'filled' || variant === 'locked';
    // The variants without values still get one empty visitor, so the repeated field has a row to
    // show.
    const model = hasValues ? createModel() : { visitors: [{}] };
    // The first row of `createFields` reads `locked` to disable its fields. The second row has no
    // such condition.
    const state = { locked: variant === 'locked', entityName: 'qz_ri_advisoryopinion_internet' };
    const form = new FormGroup({});
    // Waits until Angular has rendered the fields, because the form has no controls before.
    if (variant === 'in error') setTimeout(() => form.markAllAsTouched());
    return { name: variant, fields, model, state, form };
  }
}
