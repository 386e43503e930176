import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import form from '../../../../public/assets/forms/change-password.json';
import { IdentityChangePasswordRequest, IdentityClient } from '../../api/identity';
import { AuthService } from '../../common/auth/auth.service';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountFrameComponent, SaveOrCancelComponent } from '../account-form/account-frame.component';
import { AccountPage } from '../account-form/account-page';

@Component({
  selector: 'app-change-password',
  imports: [AccountFormComponent, AccountFrameComponent, SaveOrCancelComponent, TranslatePipe],
  template: `
    <app-account-frame
      [title]="'forms.headers.changePassword' | translate"
      [heading]="'forms.headers.changePassword' | translate"
    >
      <app-account-form [page]="this">
        <!-- Password managers need the user name that belongs to the password. -->
        <input autocomplete="username" hidden readonly [value]="userName() ?? ''" />
        <app-save-or-cancel (dismiss)="navigateBack()" />
      </app-account-form>
    </app-account-frame>
  `,
})
export class ChangePasswordPage extends AccountPage {
  private readonly identityClient = inject(IdentityClient);

  private readonly account = toSignal(inject(AuthService).contact);
  /** Email address with which the user signs in. An organisation has another address than the person who acts for it. */
  protected readonly userName = computed(
    () => this.account()?.loggedInUser?.emailAddress ?? this.account()?.emailAddress,
  );
  protected readonly form = form;

  protected async submitForm() {
    const { oldPassword, newPassword, confirmPassword } = this.model();
    const request = new IdentityChangePasswordRequest({ oldPassword, newPassword, confirmPassword });
    const response = await this.commonService.send(this.identityClient.changePassword(request));
    // The form has already checked the new password, so the back office can only reject the old one.
    const isOldPasswordWrong = !!response?.errors?.length;
    if (isOldPasswordWrong) return this.showSubmitError('oldPasswordDoesntMatch');
    // After a failed API call, the response is undefined. An empty response (null) is a success.
    const hasFailed = response === undefined || response?.succeeded === false;
    if (hasFailed) return this.showSubmitError();
    return this.showSuccessAndNavigate(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.passwordWasSuccessfullyChanged',
      '/dashboard',
    );
  }
}

export const ChangePasswordPageModule: Routes = [{ path: '', component: ChangePasswordPage }];
