import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { map, Observable, of } from 'rxjs';
import form from '../../../../public/assets/forms/register.json';
import { AuthClient } from '../../api/auth';
import { isAccepted, OptionItem } from '../../api/shared';
import { normalizePhoneNumber } from '../../common/input-normalization';
import { trackForm } from '../../common/navigation/drafts';
import { nationalities, optionSet } from '../../forms/option-lists.service';
import { isOptionSelected, Model } from '../../forms/form-definition';
import { LazyFieldTypesDirective } from '../../forms/lazy-field-types';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountHeaderComponent } from '../account-form/account-header.component';
import { AccountPage } from '../account-form/account-page';
import { IdentityProfile, nonEmptyText } from '../identity-profile';
import { IdentityService } from '../identity.service';
import nationalityCodes from '../nationality-codes.json';

const INDIVIDUAL = '266990000';
const ORGANISATION = '266990001';
/** Organisation type that the form does not offer, because these organisations cannot register themselves. */
const SPECIAL_CATEGORY = '266990004';
const AUTHORISATION = 'organizationauthority';
/** Maps country codes with three letters, such as "JOR", to the IDs of the countries in the back office. */
const COUNTRY_IDS: Record<string, string | null> = nationalityCodes;

/**
 * Page that registers an individual or an organisation. The national digital identity can prefill the form of an
 * individual.
 */
@Component({
  selector: 'app-register',
  imports: [
    AccountFormComponent,
    AccountHeaderComponent,
    IonButton,
    IonContent,
    LazyFieldTypesDirective,
    TranslatePipe,
  ],
  template: `
    <ion-content>
      <div class="velmo-page">
        <app-account-top [heading]="'forms.headers.registration' | translate" (back)="navigateBack()" />
        <app-account-form [page]="this" skeleton="form">
          <ion-button type="submit" expand="block">{{ 'forms.buttons.login.label' | translate }}</ion-button>
        </app-account-form>
      </div>
    </ion-content>
  `,
})
export class RegisterPage extends AccountPage {
  private readonly authClient = inject(AuthClient);
  private readonly identity = inject(IdentityService);

  protected readonly form = form;
  protected override readonly optionSources = {
    registrationType: optionSet('Registration Type'),
    'organization.organizationType': optionSet('Account Type', 'contact', SPECIAL_CATEGORY),
    'contact.nationality': nationalities,
  };
  /** Has no draft, because a draft of a visitor is visible to other visitors. So the app asks before the input is lost. */
  protected override readonly trackedForm = trackForm<Model>();
  private readonly isIdentityRoute = !!inject(ActivatedRoute).snapshot.params['type'];

  override readonly state = {
    attachmentEntityName: 'account',
    /** Whether the form contains an identity profile. */
    registerUingUaePass: false,
    disableFirstNameField: false,
    disableLastNameField: false,
    disableMobileField: false,
    disableEmiratesIdField: false,
    disableNationalityField: false,
  };

  /** Whether the user registers with the national digital identity, which has filled in some fields. */
  private get hasIdentityProfile(): boolean {
    return this.state.registerUingUaePass;
  }

  /** Clears the passwords, or the whole form if it contains an identity profile, because another person may use the device. */
  protected override onInactivity() {
    if (!this.hasIdentityProfile) return super.onInactivity();
    this.identity.profile.set(null);
    // Deletes all input, because the app would otherwise fill it in again.
    this.resetForm();
    // Creates a new form, in which the user can edit the fields that the profile has disabled.
    this.loadPageData();
  }

  override ionViewWillLeave() {
    super.ionViewWillLeave();
    this.identity.profile.set(null);
  }

  /** Fills the form with the identity profile, if the user has signed in with the national digital identity. */
  protected override loadInitialValues(): Observable<Model> {
    const profile = this.isIdentityRoute ? this.identity.profile() : null;
    // The form definition reads this state, and uses the misspelt name.
    this.state.registerUingUaePass = !!profile;
    if (!profile) {
      this.updateDisabledFields({});
      return of({});
    }
    return this.optionListService.loadOptions({ nationality: nationalities }).pipe(
      map((optionLists) => {
        const contact = toContact(profile, optionLists['nationality']);
        this.updateDisabledFields(contact);
        return { emailAddress: profile.email, registrationType: INDIVIDUAL, contact };
      }),
    );
  }

  /** Disables the fields that the identity profile has filled in. Enables all others, also those of an earlier profile. */
  private updateDisabledFields(contact: Partial<ReturnType<typeof toContact>>) {
    this.state.disableFirstNameField = !!contact.firstName;
    this.state.disableLastNameField = !!contact.lastName;
    this.state.disableMobileField = !!contact.mobileNumber;
    this.state.disableEmiratesIdField = !!contact.idNumber;
    this.state.disableNationalityField = !!contact.nationality;
  }

  protected async submitForm() {
    const isOrganisation = isOptionSelected(this.model()['registrationType'], ORGANISATION);
    if (isOrganisation && !this.validateUploads()) return;
    const body = isOrganisation ? this.createOrganisationRequestBody() : this.createIndividualRequestBody();
    const response = await this.commonService.send(this.authClient.register(body));
    if (isAccepted(response)) return this.showSuccessAndSignIn(isOrganisation);
    const isRejected = response?.isSuccess === false;
    // The API call has failed, or its response is empty.
    if (!isRejected) return this.showSubmitError();
    // `showRejection()` detects whether the e-mail address is already registered. If not, an organisation can only be
    // rejected because its department is.
    const defaultErrorKey = isOrganisation ? 'departmentAlreadyExist' : undefined;
    return this.showRejection(response, defaultErrorKey);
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
    return { ...model, contact: { ...contact, nationality, uaepassContact: this.hasIdentityProfile } };
  }

  /** Shows the success message and the sign-in page. Users with an identity profile are signed in automatically. */
  private async showSuccessAndSignIn(isOrganisation: boolean) {
    this.trackedForm.markAsSaved();
    const messageKey = this.getRegistrationSuccessMessageKey(isOrganisation);
    await this.dialogs.showMessage('forms.notifications.submit.registrationSuccessMessageTitle', messageKey);
    // Must be read before the sign-in page opens, because the registration page then deletes the profile.
    const profile = this.hasIdentityProfile ? this.identity.profile() : null;
    this.resetForm();
    await this.history.closeVisiblePage(this.getSignInUrl());
    if (profile) await this.identity.signInWhenAccountIsReady(profile);
  }

  private getRegistrationSuccessMessageKey(isOrganisation: boolean): string {
    if (this.hasIdentityProfile) return 'forms.notifications.submit.successfulyLoggedInUsingUaePass';
    if (isOrganisation) return 'forms.notifications.submit.registrationSuccessMessageDetails';
    if (this.model()['contact'].isDonor) return 'forms.notifications.submit.donorSuccessMessageDetails';
    return 'forms.notifications.submit.individualRegistrationSuccessMessageDetails';
  }
}

/**
 * Returns the form values that the identity profile contains. The nationality is missing if the back office has another
 * ID for the country, so that the user can select it.
 */
function toContact({ firstnameEN, lastnameEN, mobile, idn, nationality }: IdentityProfile, countries: OptionItem[]) {
  const countryId = COUNTRY_IDS[nationality ?? ''];
  return {
    firstName: nonEmptyText(firstnameEN),
    lastName: nonEmptyText(lastnameEN),
    mobileNumber: nonEmptyText(normalizePhoneNumber(mobile ?? '')),
    idNumber: nonEmptyText(idn),
    nationality: countryId ? countries.find(({ value }) => value === countryId) : undefined,
  };
}

export const RegisterPageModule: Routes = [{ path: '', component: RegisterPage }];
