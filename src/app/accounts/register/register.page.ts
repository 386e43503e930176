import { Component, inject, signal } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import form from '../../../../public/assets/forms/register.json';
import { AuthClient } from '../../api/auth';
import { isAccepted, isEmpty, OptionItem } from '../../api/shared';
import { BegunForms } from '../../common/navigation/begun-forms';
import { ChoiceLists, nationalities, optionSet } from '../../forms/choice-lists.service';
import { chosen, Definition, Model } from '../../forms/definition';
import { MoreFieldsDirective } from '../../forms/more-fields';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountTopComponent } from '../account-form/account-top.component';
import { DoorPage } from '../account-form/door-page';
import { IdentityButtonComponent } from '../identity-button.component';
import { IdentityProfile, told, waitingProfile } from '../identity-profile';
import { IdentityService } from '../identity.service';
import { signIn } from '../way-in';
import nationalityCodes from '../nationality-codes.json';

const INDIVIDUAL = '266990000';
const ORGANISATION = '266990001';
/** An organisation of this type does not register itself. */
const SPECIAL_CATEGORY = '266990004';
const AUTHORISATION = 'organizationauthority';

/** Creates an account for a person or an organisation; a person may come with a national identity. */
@Component({
  selector: 'app-register',
  imports: [
    AccountFormComponent,
    AccountTopComponent,
    IdentityButtonComponent,
    IonButton,
    IonContent,
    MoreFieldsDirective,
    TranslatePipe,
  ],
  template: `
    <ion-content>
      <div class="velmo-page">
        <app-account-top [heading]="'forms.headers.registration' | translate" (back)="navigateBack()" />
        @if (isForgotten()) {
          <p class="velmo-notice" role="status">{{ 'uaepass.message.forgotten' | translate }}</p>
          <app-identity-button (click)="identity.signIn()" />
        }
        <app-account-form
          note="always"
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
export class RegisterPage extends DoorPage {
  private readonly authClient = inject(AuthClient);
  protected readonly identity = inject(IdentityService);

  protected readonly form = form;
  protected override readonly lists = {
    registrationType: optionSet('Registration Type'),
    'organization.organizationType': optionSet('Account Type', 'contact', SPECIAL_CATEGORY),
    'contact.nationality': nationalities,
  };
  protected override readonly holdsEntries = true;

  readonly state = {
    attachmentEntityName: 'account',
    registerUingUaePass: false,
    disableFirstNameField: false,
    disableLastNameField: false,
    disableMobileField: false,
    disableEmiratesIdField: false,
    disableNationalityField: false,
  };
  /** The page has waited too long for the person who has come with his national identity. */
  protected readonly isForgotten = signal(false);
  /** That identity. */
  private profile = inject(ActivatedRoute).snapshot.params['type'] ? waitingProfile.get() : null;

  protected override forget() {
    if (this.profile) {
      this.isForgotten.set(true);
      waitingProfile.remove();
    }
    this.lock({}, false);
    this.profile = null;
    super.forget();
  }

  /** An identity goes too, with all that it tells. */
  protected override forgetPasswords() {
    if (this.profile || this.state.registerUingUaePass) this.forget();
    else super.forgetPasswords();
  }

  override ionViewWillLeave() {
    super.ionViewWillLeave();
    if (this.profile) waitingProfile.remove();
  }

  protected override fillLists(fields: Definition, lists: ChoiceLists) {
    super.fillLists(fields, lists);
    if (this.profile && !this.state.registerUingUaePass) this.fillIn(this.profile, lists['contact.nationality']);
  }

  /** Fills in and locks what the national identity tells about the person; the rest is his to fill. */
  private fillIn(
    { email, firstnameEN, lastnameEN, mobile, idn, nationality }: IdentityProfile,
    countries?: OptionItem[],
  ) {
    const record = (nationalityCodes as Record<string, string | null>)[nationality ?? ''];
    const contact = {
      firstName: told(firstnameEN),
      lastName: told(lastnameEN),
      mobileNumber: told(mobile),
      idNumber: told(idn),
      nationality: record ? countries?.find(({ value }) => value === record) : undefined,
    };
    this.lock(contact);
    this.model.set({ emailAddress: email, registrationType: INDIVIDUAL, contact });
  }

  private lock(contact: Model, registerUingUaePass = true) {
    Object.assign(this.state, {
      registerUingUaePass,
      disableFirstNameField: !!contact['firstName'],
      disableLastNameField: !!contact['lastName'],
      disableMobileField: !!contact['mobileNumber'],
      disableEmiratesIdField: !!contact['idNumber'],
      disableNationalityField: !!contact['nationality'],
    });
  }

  protected async send() {
    const isOrganisation = chosen(this.model()['registrationType'], ORGANISATION);
    if (isOrganisation && !this.hasFiles()) return;
    const answer = await this.post(this.authClient.register(isOrganisation ? this.organisation() : this.individual()));
    if (isAccepted(answer)) await this.welcome(isOrganisation);
    else await this.refuseAddress(answer, isOrganisation && !isEmpty(answer) ? 'departmentAlreadyExist' : undefined);
  }

  private organisation(): Model {
    const { organization, contact: _, ...model } = this.model();
    const documents = this.forms.getAttachmentsToUpload(model[AUTHORISATION]);
    const department = [organization.name, organization.department].filter(Boolean).join('-');
    return { ...model, organization: { ...organization, documents, department } };
  }

  private individual(): Model {
    const { contact, organization: _, ...model } = this.model();
    const nationality = contact.nationality?.value;
    return { ...model, contact: { ...contact, nationality, uaepassContact: !!this.profile } };
  }

  private async welcome(isOrganisation: boolean) {
    const { profile } = this;
    // it does not wait here for the next one, and has not been forgotten
    this.profile = null;
    waitingProfile.remove();
    let message = 'forms.notifications.submit.individualRegistrationSuccessMessageDetails';
    if (profile) message = 'forms.notifications.submit.successfulyLoggedInUsingUaePass';
    else if (isOrganisation) message = 'forms.notifications.submit.registrationSuccessMessageDetails';
    else if (this.model()['contact'].isDonor) message = 'forms.notifications.submit.donorSuccessMessageDetails';
    await this.finish('forms.notifications.submit.registrationSuccessMessageTitle', message, signIn());
    // after 15 minutes without activity, another user may confirm the message
    if (profile && this.state.registerUingUaePass) this.identity.signInWhenReady(profile);
  }
}

export const RegisterPageModule: Routes = [
  { path: '', component: RegisterPage, canDeactivate: [() => inject(BegunForms).giveUpShown()] },
];
