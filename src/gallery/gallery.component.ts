import { afterNextRender, Component, inject } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { IonApp, IonButton, IonContent, IonHeader } from '@ionic/angular';
import { FormState, Model } from '../app/forms/definition';
import { FormFieldsModule } from '../app/forms/form-fields.module';
import { FormService } from '../app/forms/form.service';
import { LanguageService } from '../app/shell/language.service';
import { SettingsService } from '../app/shell/settings.service';
import { everyChoice, everyField, everyValue } from './every-field';

/** For developers: every field of the forms engine, empty, filled, locked and in error. No part of the app. */
@Component({
  selector: 'app-root',
  imports: [FormFieldsModule, IonApp, IonButton, IonContent, IonHeader],
  template: `
    <ion-app>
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
        <main>
          @for (view of views; track view.title) {
            <div class="velmo-form-title">{{ view.title }}</div>
            <form class="velmo-page" [attr.aria-label]="view.title" [formGroup]="view.form">
              <app-form [form]="view.form" [fields]="view.fields" [model]="view.model" [state]="view.state" />
            </form>
          }
        </main>
      </ion-content>
    </ion-app>
  `,
})
export class GalleryComponent {
  protected readonly language = inject(LanguageService);
  protected readonly settings = inject(SettingsService);
  private readonly forms = inject(FormService);

  protected readonly views = [
    this.view('Empty', { visitors: [{}] }),
    this.view('Filled', everyValue()),
    this.view('Locked', everyValue(), { locked: true }),
    this.view('In error', { visitors: [{}] }),
  ];

  constructor() {
    afterNextRender(() => this.views[3].form.markAllAsTouched());
  }

  private view(title: string, model: Model, state: FormState = {}) {
    const fields = everyField();
    for (const [key, options] of Object.entries(everyChoice)) this.forms.setDropdownValue(fields, key, options);
    return { title, fields, model, state, form: new FormGroup({}) };
  }
}
