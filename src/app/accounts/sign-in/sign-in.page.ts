import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRouterLink, IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of, throwError } from 'rxjs';
import form from '../../../../public/assets/forms/login-form.json';
import { AuthClient, AuthOtpRequest, LoginRequest, TokenResult } from '../../api/auth';
import { ApiException } from '../../api/core';
import { isCodeSent, isEmptyResponse } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountHeaderComponent } from '../account-form/account-header.component';
import { SignedOutPage } from '../account-form/signed-out-page';
import { IdentityButtonComponent } from '../identity-button.component';
import { getDisplayName, IdentityProfile, pendingProfile } from '../identity-profile';
import { IdentityService } from '../identity.service';

const ACTIVE = '0';
/** Maps the status of an inactive account to the translation key of its error message. */
const STATUS_ERRORS: Record<string, string> = {
  '1': 'errorAccountNotConfirmed',
  '2': 'errorAccountNotApproved',
  '3': 'errorAccountNotConfirmed',
};

const CODE_ACCEPTED = '200';
const CODE_ERRORS: Record<string, string> = {
  '4': 'forms.notifications.submit.OTPExpired',
  '5': 'forms.notifications.submit.wrongOTPExpired',
};

/** Converts the HTTP error for a wrong password to a normal response. Rethrows all other errors. */
const toErrorResult = (error: ApiException) =>
  [400, 401].includes(error.status) ? of(new TokenResult({ error: error.message })) : throwError(() => error);

/**
 * Page on which users sign in with a password and a one-time code, or with the national digital identity. Users can
 * also link their national digital identity to their account here.
 */
@Component({
  selector: 'app-sign-in',
  imports: [
    AccountFormComponent,
    AccountHeaderComponent,
    IdentityButtonComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonRouterLink,
    IonRouterLinkWithHref,
    IonSpinner,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './sign-in.page.html',
  styleUrl: './sign-in.page.css',
})
export class SignInPage extends SignedOutPage {
  private readonly authClient = inject(AuthClient);
  private readonly authService = inject(AuthService);
  protected readonly identity = inject(IdentityService);
  private readonly route = inject(ActivatedRoute);

  protected readonly form = form;
  /** URL of the page to open after the sign-in. */
  readonly paramSource = signal('');
  /** Identity profile that the user wants to link to their account. It stays available while another page is open. */
  private readonly identityProfileToLink = signal<IdentityProfile | null>(null);
  /** Whether the identity profile was deleted, because the user was inactive. */
  protected readonly hasProfileExpired = signal(false);
  readonly linksIdentity = computed(() => !!this.identityProfileToLink());
  protected readonly identityName = computed(() =>
    getDisplayName(this.identityProfileToLink() ?? {}, this.translate.currentLang()),
  );
  readonly isPhone = this.commonService.isPhone();

  constructor() {
    super();
    this.route.queryParamMap
      .pipe(takeUntilDestroyed())
      .subscribe((values) => this.paramSource.set(values.get('Source') ?? ''));
  }

  override ionViewWillEnter() {
    const { commonService } = this;
    const hasUnfinishedIdentitySignIn = !!commonService.getLocalStorage('uaepassLoading');
    if (hasUnfinishedIdentitySignIn) this.authService.UAEPassLogoutSiginPage();
    if (this.isIdentityLinkingRoute()) {
      this.restoreIdentityProfileToLink();
      const hasNothingToLink = !this.linksIdentity() && !this.hasProfileExpired();
      if (hasNothingToLink) {
        commonService.replacePage(this.authService.token ? '/dashboard' : '/sign-in');
        return;
      }
    }
    // The URL for linking an identity has no `Source` parameter, so the return URL comes from the storage.
    if (this.linksIdentity()) this.paramSource.set(commonService.getLocalStorage('uaepassSource') ?? '');
    else this.storeReturnUrl();
    super.ionViewWillEnter();
  }

  private isIdentityLinkingRoute(): boolean {
    return this.route.snapshot.pathFromRoot.some(({ routeConfig }) => routeConfig?.path === 'sign-in-uaepass');
  }

  private restoreIdentityProfileToLink() {
    const identity = this.identityProfileToLink();
    // The user may decide to register instead, and the registration page reads the stored identity profile.
    if (identity) pendingProfile.store(identity);
    else this.setIdentityProfileToLink(pendingProfile.restore());
  }

  /**
   * Stores the URL of the page that required the sign-in, so that this page opens again after the sign-in or a
   * registration.
   */
  private storeReturnUrl() {
    if (this.paramSource()) this.commonService.setLocalStorage('uaepassSource', this.paramSource());
    else this.commonService.removeLocalStorageKey('uaepassSource');
  }

  /**
   * Stores the identity profile that the user wants to link to their account. Clears it after 15 minutes of inactivity.
   */
  private setIdentityProfileToLink(identityProfile: IdentityProfile | null) {
    this.identityProfileToLink.set(identityProfile);
    if (!identityProfile) return;
    this.hasProfileExpired.set(false);
    this.runAfterInactivity(() => {
      this.identityProfileToLink.set(null);
      this.hasProfileExpired.set(true);
      this.paramSource.set('');
    });
  }

  override ionViewWillLeave() {
    super.ionViewWillLeave();
    if (this.linksIdentity()) pendingProfile.remove();
  }

  override navigateBack() {
    if (this.linksIdentity()) this.authService.UAEPassLogout();
    super.navigateBack();
  }

  protected async submitForm() {
    this.identity.cancelPendingSignIn();
    const { userName, password } = this.model();
    const uuid = this.identityProfileToLink()?.uuid;
    const request = this.authClient.login(new LoginRequest({ userName, password, uuid }));
    const response = await this.commonService.send(request.pipe(catchError(toErrorResult)));
    const accountStatus = String(response?.user_Status);
    if (!response || isEmptyResponse(response)) {
      await this.dialogs.showError();
    } else if (accountStatus !== ACTIVE) {
      await this.showSubmitError(STATUS_ERRORS[accountStatus] ?? 'errorAccountNotExist');
      this.resetForm();
    } else {
      const linksIdentity = !!uuid;
      const isVerified = linksIdentity || (await this.verifyOneTimeCode(userName));
      if (isVerified) {
        pendingProfile.remove();
        this.completeSignIn(response);
        return;
      }
    }
    // The sign-in has failed, so the user can correct their input.
    this.fieldFocus.focusFirstEditableField(this.fields.value() ?? []);
  }

  /** Sends a one-time code to the user, asks for it, and returns whether the entered code is correct. */
  private async verifyOneTimeCode(email: string): Promise<boolean> {
    const otpResponse = await this.commonService.send(this.authClient.createOTP({ email, otp: null }));
    if (!isCodeSent(otpResponse)) {
      await this.dialogs.showError();
      return false;
    }
    // Removes the focus from the sign-in page, so that the dialog does not restore it there when it closes.
    (document.activeElement as HTMLElement | null)?.blur();
    const otp = await this.dialogs.askForOneTimeCode();
    if (!otp) return false;
    const response = await this.commonService.send(this.authClient.getOtpByEmail(new AuthOtpRequest({ email, otp })));
    const resultId = String(response?.messageId);
    if (resultId === CODE_ACCEPTED) return true;
    await this.dialogs.showError(CODE_ERRORS[resultId]);
    return false;
  }

  private completeSignIn({ access_Token, token_Type, expires_In }: TokenResult) {
    this.resetForm();
    this.authService.handleAuthentication(access_Token ?? '', token_Type ?? '', expires_In ?? 0, this.paramSource());
  }

  lognInUsingEmirateId() {
    this.storeReturnUrl();
    this.identity.signIn();
  }
}

export const SignInPageModule: Routes = [{ path: '', component: SignInPage }];
