import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import form from '../../../../public/assets/forms/register.json';
import { AuthClient } from '../../api/auth';
import { isAccepted, isEmptyResponse, OptionItem } from '../../api/shared';
import { trackForm } from '../../common/navigation/drafts';
import { nationalities, OptionLists, optionSet } from '../../forms/option-lists.service';
import { FormDefinition, isOptionSelected, Model } from '../../forms/form-definition';
import { LazyFieldTypesDirective } from '../../forms/lazy-field-types';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountHeaderComponent } from '../account-form/account-header.component';
import { SignedOutPage } from '../account-form/signed-out-page';
import { IdentityButtonComponent } from '../identity-button.component';
import { IdentityProfile, nonEmptyText, pendingProfile } from '../identity-profile';
import { IdentityService } from '../identity.service';
import { getSignInUrl } from '../sign-in-url';
import nationalityCodes from '../nationality-codes.json';

const INDIVIDUAL = '266990000';
const ORGANISATION = '266990001';
/** Organisation type that the form does not offer, because these organisations cannot register themselves. */
const SPECIAL_CATEGORY = '266990004';
const AUTHORISATION = 'organizationauthority';

/**
 * Page that registers an individual or an organisation. The national digital identity can prefill the form of an
 * individual.
 */
@Component({
  selector: 'app-register',
  imports: [
    AccountFormComponent,
    AccountHeaderComponent,
    IdentityButtonComponent,
    IonButton,
    IonContent,
    LazyFieldTypesDirective,
    TranslatePipe,
  ],
  template: `
    <ion-content>
      <div class="velmo-page">
        <app-account-top [heading]="'forms.headers.registration' | translate" (back)="navigateBack()" />
        @if (hasProfileExpired()) {
          <p class="velmo-notice" role="status">{{ 'uaepass.message.forgotten' | translate }}</p>
          <app-identity-button (click)="identity.signIn()" />
        }
        <app-account-form
          missingFieldsNote="always"
          skeleton="form"
          [fields]="fields"
          [model]="model()"
          [state]="state"
          (send)="submit()"
        >
          <ion-button type="submit" expand="block">{{ 'forms.buttons.login.label' | translate }}</ion-button>
        </app-account-form>
      </div>
    </ion-content>
  `,
  styles: `
    app-identity-button {
      display: block;
      margin-block-end: var(--velmo-space-5);
    }
  `,
})
export class RegisterPage extends SignedOutPage {
  private readonly authClient = inject(AuthClient);
  protected readonly identity = inject(IdentityService);

  protected readonly form = form;
  protected override readonly optionSources = {
    registrationType: optionSet('Registration Type'),
    'organization.organizationType': optionSet('Account Type', 'contact', SPECIAL_CATEGORY),
    'contact.nationality': nationalities,
  };
  /** Contains no draft, because another visitor must not see the input. */
  protected override readonly trackedForm = trackForm<Model>();

  readonly state = {
    attachmentEntityName: 'account',
    registerUingUaePass: false,
    disableFirstNameField: false,
    disableLastNameField: false,
    disableMobileField: false,
    disableEmiratesIdField: false,
    disableNationalityField: false,
  };
  /** Whether the identity profile was deleted, because the user was inactive or has left the page. */
  protected readonly hasProfileExpired = signal(false);
  /** Identity profile that prefills the form, if the user has signed in with the national digital identity. */
  private identityProfile = inject(ActivatedRoute).snapshot.params['type'] ? pendingProfile.restore() : null;

  protected override discardForm() {
    if (this.identityProfile) {
      this.hasProfileExpired.set(true);
      pendingProfile.remove();
    }
    this.disablePrefilledFields({}, false);
    this.identityProfile = null;
    super.discardForm();
  }

  /** Clears the whole form if an identity profile has prefilled it, otherwise only the passwords. */
  protected override clearPasswords() {
    if (this.identityProfile || this.state.registerUingUaePass) this.discardForm();
    else super.clearPasswords();
  }

  override ionViewWillLeave() {
    super.ionViewWillLeave();
    if (this.identityProfile) pendingProfile.remove();
  }

  protected override setSelectOptions(fields: FormDefinition, optionLists: OptionLists) {
    super.setSelectOptions(fields, optionLists);
    if (this.identityProfile && !this.state.registerUingUaePass)
      this.fillFromIdentity(this.identityProfile, optionLists['contact.nationality']);
  }

  /** Fills the form from the identity profile and disables the fields that it fills. */
  private fillFromIdentity(
    { email, firstnameEN, lastnameEN, mobile, idn, nationality }: IdentityProfile,
    countries?: OptionItem[],
  ) {
    const countryId = (nationalityCodes as Record<string, string | null>)[nationality ?? ''];
    const contact = {
      firstName: nonEmptyText(firstnameEN),
      lastName: nonEmptyText(lastnameEN),
      mobileNumber: nonEmptyText(mobile),
      idNumber: nonEmptyText(idn),
      nationality: countryId ? countries?.find(({ value }) => value === countryId) : undefined,
    };
    this.disablePrefilledFields(contact);
    this.model.set({ emailAddress: email, registrationType: INDIVIDUAL, contact });
  }

  /** Disables the fields for which `contact` has a value, and enables the others. */
  private disablePrefilledFields(contact: Model, hasIdentityProfile = true) {
    Object.assign(this.state, {
      registerUingUaePass: hasIdentityProfile,
      disableFirstNameField: !!contact['firstName'],
      disableLastNameField: !!contact['lastName'],
      disableMobileField: !!contact['mobileNumber'],
      disableEmiratesIdField: !!contact['idNumber'],
      disableNationalityField: !!contact['nationality'],
    });
  }

  protected async submitForm() {
    const isOrganisation = isOptionSelected(this.model()['registrationType'], ORGANISATION);
    if (isOrganisation && !this.validateUploads()) return;
    const body = isOrganisation ? this.createOrganisationRequestBody() : this.createIndividualRequestBody();
    const response = await this.sendRequestWithFiles(this.authClient.register(body));
    if (isAccepted(response)) {
      await this.showSuccessAndSignIn(isOrganisation);
      return;
    }
    // If the response contains no other error, the organisation already exists in the back office.
    const isDepartmentTaken = isOrganisation && !isEmptyResponse(response);
    await this.showResponseError(response, isDepartmentTaken ? 'departmentAlreadyExist' : undefined);
  }

  private createOrganisationRequestBody(): Model {
    const { organization, contact: _, ...model } = this.model();
    const documents = this.formService.getAttachmentsToUpload(model[AUTHORISATION]);
    const department = [organization.name, organization.department].filter(Boolean).join('-');
    return { ...model, organization: { ...organization, documents, department } };
  }

  private createIndividualRequestBody(): Model {
    const { contact, organization: _, ...model } = this.model();
    const nationality = contact.nationality?.value;
    return { ...model, contact: { ...contact, nationality, uaepassContact: !!this.identityProfile } };
  }

  private async showSuccessAndSignIn(isOrganisation: boolean) {
    const { identityProfile } = this;
    // Removes the identity profile before the form is cleared. Otherwise, the page would show that the profile has
    // expired.
    this.identityProfile = null;
    pendingProfile.remove();
    const message = this.getRegistrationSuccessMessageKey(isOrganisation, !!identityProfile);
    await this.showSuccessAndNavigate(
      'forms.notifications.submit.registrationSuccessMessageTitle',
      message,
      getSignInUrl(),
    );
    // After 15 minutes of inactivity, `registerUingUaePass` is false, because another person may be using the device.
    const isSameUser = this.state.registerUingUaePass;
    if (identityProfile && isSameUser) this.identity.signInWhenAccountIsReady(identityProfile);
  }

  private getRegistrationSuccessMessageKey(isOrganisation: boolean, hasIdentityProfile: boolean): string {
    if (hasIdentityProfile) return 'forms.notifications.submit.successfulyLoggedInUsingUaePass';
    if (isOrganisation) return 'forms.notifications.submit.registrationSuccessMessageDetails';
    if (this.model()['contact'].isDonor) return 'forms.notifications.submit.donorSuccessMessageDetails';
    return 'forms.notifications.submit.individualRegistrationSuccessMessageDetails';
  }
}

export const RegisterPageModule: Routes = [{ path: '', component: RegisterPage }];
