import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import form from '../../../../public/assets/forms/forgot-password-form.json';
import { IdentityClient } from '../../api/identity';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountHeaderComponent } from '../account-form/account-header.component';
import { AccountPage } from '../account-form/account-page';
import { IdentityService } from '../identity.service';

/** Page that sends an email to users who have forgotten their password. */
@Component({
  selector: 'app-forget-password',
  imports: [AccountFormComponent, AccountHeaderComponent, IonButton, IonContent, TranslatePipe],
  template: `
    <ion-content>
      <div class="velmo-page">
        <app-account-top [heading]="'forms.headers.forgotPassword' | translate" (back)="navigateBack()" />
        <app-account-form [page]="this" [hasMissingFieldsNote]="false">
          <ion-button type="submit" expand="block">{{ 'forms.buttons.reset.label' | translate }}</ion-button>
        </app-account-form>
      </div>
    </ion-content>
  `,
})
export class ForgetPasswordPage extends AccountPage {
  private readonly identityClient = inject(IdentityClient);
  private readonly identity = inject(IdentityService);

  protected readonly form = form;

  /** Discards the identity that the user wanted to link to their account, unless they return to the page that links it. */
  override ionViewWillLeave() {
    super.ionViewWillLeave();
    const returnsToLinkPage = this.router.url.startsWith('/sign-in-uaepass');
    if (this.identity.profile() && !returnsToLinkPage) this.identity.discardProfile();
  }

  protected async submitForm() {
    const response = await this.commonService.send(
      this.identityClient.forgotPassword({ email: this.model()['email'] }),
    );
    if (response === undefined) return this.showSubmitError();
    return this.showSuccessAndNavigate(
      'forms.notifications.submit.forgotPasswordSuccessMessageTitle',
      'forms.notifications.submit.forgotPasswordSuccessMessageDetails',
      this.getSignInUrl(),
    );
  }
}

export const ForgetPasswordPageModule: Routes = [{ path: '', component: ForgetPasswordPage }];
