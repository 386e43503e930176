import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton, IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { IdentityChangePasswordRequest, IdentityClient } from '../../api/identity';
import { FormTitleComponent } from '../../shell/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../shell/chrome/header-with-backarrow.component';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountPage } from '../account-form/account-page';

@Component({
  selector: 'app-change-password',
  imports: [
    AccountFormComponent,
    FormTitleComponent,
    HeaderWithBackarrowComponent,
    IonButton,
    IonContent,
    IonHeader,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="'forms.headers.changePassword' | translate" />
    </ion-header>
    <ion-content>
      <app-form-title [formTitle]="'forms.headers.changePassword' | translate" />
      <app-account-form class="velmo-page" [fields]="fields.answer()" [model]="model()" note="always" (send)="submit()">
        <ion-button type="submit" expand="block">{{ 'forms.buttons.save.label' | translate }}</ion-button>
        <ion-button fill="clear" expand="block" (click)="navigateBack()">
          {{ 'forms.buttons.cancel.label' | translate }}
        </ion-button>
      </app-account-form>
    </ion-content>
  `,
})
export class ChangePasswordPage extends AccountPage {
  private readonly identityClient = inject(IdentityClient);

  protected readonly formName = 'change-password';

  async submit() {
    const { oldPassword, newPassword, confirmPassword } = this.model();
    const request = new IdentityChangePasswordRequest({ oldPassword, newPassword, confirmPassword });
    const answer = await this.ask(this.identityClient.changePassword(request));
    if (answer?.errors?.length) return this.dialogs.error('forms.notifications.submit.oldPasswordDoesntMatch');
    if (answer === undefined || answer?.succeeded === false) return this.dialogs.error();
    return this.finish(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.passwordWasSuccessfullyChanged',
      '/dashboard',
    );
  }
}

export const ChangePasswordPageModule: Routes = [{ path: '', component: ChangePasswordPage }];
