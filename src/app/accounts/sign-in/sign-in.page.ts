import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonRouterLink, IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of, throwError } from 'rxjs';
import form from '../../../../public/assets/forms/login-form.json';
import { AuthClient, AuthOtpRequest, LoginRequest, TokenResult } from '../../api/auth';
import { ApiException } from '../../api/core';
import { isCodeSent } from '../../api/shared';
import { AuthService, RETURN_URL_KEY } from '../../common/auth/auth.service';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountHeaderComponent } from '../account-form/account-header.component';
import { AccountPage } from '../account-form/account-page';
import { IdentityButtonComponent } from '../identity-button.component';
import { getDisplayName } from '../identity-profile';
import { IdentityService } from '../identity.service';
import { oauthState } from '../oauth-state';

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

/** Returns a response without a token if the HTTP error means that the password is wrong. Rethrows all other errors. */
const toResponseIfPasswordWrong = (error: ApiException) =>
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
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './sign-in.page.html',
  styleUrl: './sign-in.page.css',
})
export class SignInPage extends AccountPage {
  private readonly authClient = inject(AuthClient);
  private readonly authService = inject(AuthService);
  private readonly identity = inject(IdentityService);
  /**
   * Whether the user comes from the identity provider. Their first sign-in with a password then links the national
   * digital identity to the account.
   */
  private readonly comesFromIdentityProvider = this.router.url.startsWith('/sign-in-uaepass');

  protected readonly form = form;
  /** Return URL: the page that opens after the sign-in. */
  readonly paramSource = signal('');
  /** Passes the return URL to the registration and to the page for a new password, which lead back to this page. */
  protected readonly linkParams = computed(() => ({ Source: this.paramSource() || undefined }));
  /** Identity profile that the user links to their account with this sign-in. */
  protected readonly linkedProfile = computed(() => (this.comesFromIdentityProvider ? this.identity.profile() : null));
  readonly linksIdentity = computed(() => !!this.linkedProfile());
  /** Whether the identity profile can fill in the registration. After a request for a new password, it has no data left. */
  protected readonly canRegisterWithIdentity = computed(() => !!this.linkedProfile()?.email);
  protected readonly identityName = computed(() =>
    getDisplayName(this.linkedProfile() ?? {}, this.translate.currentLang()),
  );
  readonly isPhone = this.commonService.isPhone();

  constructor() {
    super();
    inject(ActivatedRoute)
      .queryParamMap.pipe(takeUntilDestroyed())
      .subscribe((values) => this.paramSource.set(values.get('Source') ?? ''));
  }

  override ionViewWillEnter() {
    super.ionViewWillEnter();
    // The URL of this page no longer contains the return URL, but `lognInUsingEmirateId()` has stored it.
    if (this.comesFromIdentityProvider) this.paramSource.set(this.commonService.getLocalStorage(RETURN_URL_KEY) ?? '');
  }

  override ionViewWillLeave() {
    super.ionViewWillLeave();
    const opensRegistration = this.router.url.startsWith('/register/uaepass');
    const opensPasswordReset = this.router.url.startsWith('/forget-password');
    const opensResult = this.router.url.startsWith('/authstate');
    if (!opensResult) oauthState.remove();
    if (!this.linksIdentity() || opensRegistration) return;
    if (opensPasswordReset) this.identity.removePersonalData();
    // After a new sign-in at the identity provider, only the previous identity is discarded. Its session has ended before.
    else if (opensResult) this.identity.profile.set(null);
    else this.identity.discardProfile();
  }

  /** Also cancels the sign-in at the identity provider, because another person may use the device next. */
  protected override onInactivity() {
    super.onInactivity();
    oauthState.remove();
  }

  protected async submitForm() {
    // Another person may have left a sign-in open at the identity provider. It must not replace the session of this user.
    oauthState.remove();
    // The page may still be open from another person, who could then sign in to the account of this user.
    if (this.linksIdentity() && !(await this.confirmLink())) this.identity.discardProfile();
    const token = await this.requestToken();
    if (token && (await this.verifyUser())) return this.completeSignIn(token);
    // The sign-in has failed, so the user can correct their input.
    return this.fieldFocus.focusFirstEditableField(this.fields.value() ?? []);
  }

  /** Asks the user whether to link their account to the identity of the person who has signed in at the provider. */
  private async confirmLink(): Promise<boolean> {
    const name = this.identityName();
    const result = await this.dialogs.showMessage(
      'uaepass.message.header',
      'uaepass.message.link',
      { confirm: 'yes', needsAnswer: true },
      { name },
    );
    return result === 'onConfirm';
  }

  /** Asks for a one-time code, unless the user has just signed in with the national digital identity. */
  private async verifyUser(): Promise<boolean> {
    return this.linksIdentity() || this.verifyOneTimeCode(this.model()['userName']);
  }

  /** Checks the password and returns the access token. If the user cannot sign in, shows the reason instead. */
  private async requestToken(): Promise<TokenResult | undefined> {
    const { userName, password } = this.model();
    const request = new LoginRequest({ userName, password, uuid: this.linkedProfile()?.uuid });
    // A wrong password is an HTTP error, and `send()` returns undefined for all errors.
    const login = this.authClient.login(request).pipe(catchError(toResponseIfPasswordWrong));
    const response = await this.commonService.send(login);
    const isAccountActive = String(response?.user_Status) === ACTIVE;
    if (response && isAccountActive) return response;
    // Also shows an error if the API call has failed, because `send()` shows none.
    await this.showSignInError(response);
    return undefined;
  }

  /** Shows why the user cannot sign in. Clears the form, unless the API call has failed and the user can try it again. */
  private async showSignInError(response?: TokenResult | null) {
    const hasApiCallFailed = !response;
    if (hasApiCallFailed) return this.dialogs.showError();
    // The response contains no account status, or nothing at all, if the e-mail address or the password is wrong.
    const errorKey = STATUS_ERRORS[String(response.user_Status)] ?? 'errorAccountNotExist';
    await this.showSubmitError(errorKey);
    return this.resetForm();
  }

  /** Sends a one-time code to the user, asks for it, and returns whether the entered code is correct. */
  private async verifyOneTimeCode(email: string): Promise<boolean> {
    const codeResponse = await this.commonService.send(this.authClient.createOTP({ email, otp: null }));
    if (!isCodeSent(codeResponse)) {
      await this.dialogs.showError();
      return false;
    }
    // Removes the focus from the sign-in page, so that the dialog does not restore it there when it closes.
    (document.activeElement as HTMLElement | null)?.blur();
    const otp = await this.dialogs.askForOneTimeCode();
    return !!otp && this.checkOneTimeCode(email, otp);
  }

  /** Returns whether the back office accepts a one-time code. Shows an error if it does not. */
  private async checkOneTimeCode(email: string, otp: string): Promise<boolean> {
    // Despite its name, this API call does not return a code, but checks one.
    const response = await this.commonService.send(this.authClient.getOtpByEmail(new AuthOtpRequest({ email, otp })));
    const resultId = String(response?.messageId);
    if (resultId === CODE_ACCEPTED) return true;
    // Shows the general error if the API call has failed.
    await this.dialogs.showError(CODE_ERRORS[resultId]);
    return false;
  }

  private completeSignIn({ access_Token, token_Type, expires_In }: TokenResult) {
    this.resetForm();
    // The identity is linked now. Otherwise `ionViewWillLeave()` would sign the user out at the identity provider.
    this.identity.profile.set(null);
    this.authService.handleAuthentication(access_Token ?? '', token_Type ?? '', expires_In ?? 0, this.paramSource());
  }

  /** Signs the user in with the national digital identity. Stores the return URL, because the user leaves this page. */
  lognInUsingEmirateId() {
    if (this.paramSource()) this.commonService.setLocalStorage(RETURN_URL_KEY, this.paramSource());
    // A return URL from an earlier sign-in must not open after this one.
    else this.commonService.removeLocalStorageKey(RETURN_URL_KEY);
    this.identity.signIn();
  }
}

export const SignInPageModule: Routes = [{ path: '', component: SignInPage }];
