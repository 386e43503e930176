import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { map, Observable } from 'rxjs';
import form from '../../../../public/assets/forms/edit-profile-form.json';
import { AccountOrContactInfo, AuthClient, AuthContactRequest, AuthOrganizationRequest } from '../../api/auth';
import { DocumentsClient } from '../../api/documents';
import { isAccepted } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { normalizePhoneNumber } from '../../common/input-normalization';
import { trackForm } from '../../common/navigation/drafts';
import { Model } from '../../forms/form-definition';
import { AttachmentEntry, toAttachmentEntries } from '../../forms/form.service';
import { LazyFieldTypesDirective } from '../../forms/lazy-field-types';
import { optionSet } from '../../forms/option-lists.service';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountFrameComponent, SaveOrCancelComponent } from '../account-form/account-frame.component';
import { AccountPage } from '../account-form/account-page';
import { getBirthDateBounds, personOptionSources, toPersonBody } from '../account-form/person';

/** Key of the file field, and name of the document type in the back office. */
const AUTHORISATION = 'organizationauthority';

/**
 * Page that edits the signed-in account, which belongs to an individual or an organisation.
 *
 * If the URL contains the parameter `name`, the page edits the person who is signed in for the organisation.
 */
@Component({
  selector: 'app-edit-profile',
  imports: [AccountFormComponent, AccountFrameComponent, LazyFieldTypesDirective, SaveOrCancelComponent, TranslatePipe],
  template: `
    <app-account-frame
      [title]="'forms.headers.profile' | translate"
      [heading]="'forms.headers.editProfile' | translate"
    >
      <app-account-form
        skeleton="form-with-banner"
        [hasMissingFieldsNote]="true"
        [submitsOnEnter]="false"
        [fields]="fields"
        [model]="model()"
        [state]="state"
        (send)="submit()"
      >
        <app-save-or-cancel (dismiss)="navigateBack()" />
      </app-account-form>
    </app-account-frame>
  `,
})
export class EditProfilePage extends AccountPage {
  /** Whether an organisation edits the person who is signed in for it, and not its own profile. */
  private readonly isOrganisationUserRoute = !!inject(ActivatedRoute).snapshot.params['name'];
  private readonly authClient = inject(AuthClient);
  private readonly authService = inject(AuthService);
  private readonly documents = inject(DocumentsClient);

  protected readonly form = form;
  protected override readonly optionSources = {
    registrationType: optionSet('Registration Type'),
    ...personOptionSources('contact.'),
    ...personOptionSources('loggedInUser.'),
  };
  protected override readonly trackedForm = trackForm(() => this.model());

  readonly state = {
    ...getBirthDateBounds(),
    attachmentEntityName: 'account',
    individual: false,
    updateOrganizationProfile: false,
  };
  /** The account without the changes of the user. */
  private storedAccount?: AccountOrContactInfo;

  /**
   * Loads the account. The user edits one of its records: `contact` is an individual, `organization` an organisation, and
   * `loggedInUser` the person who is signed in for the organisation.
   */
  protected override loadInitialValues(): Observable<Model> {
    return this.authClient.getAccountOrContactInfo().pipe(
      map((account) => {
        const { contact, loggedInUser, organization } = account;
        const editedRecord = contact ?? (this.isOrganisationUserRoute ? loggedInUser : organization);
        if (!editedRecord) throw new Error('The response does not contain the account that the user edits.');
        this.storedAccount = account;
        // The form shows the fields of the edited record only.
        this.state.individual = !!contact;
        this.state.updateOrganizationProfile = !contact && this.isOrganisationUserRoute;
        return this.toFormValues(account);
      }),
    );
  }

  /** Converts the stored account to form values. Phone numbers get the format of the form fields. */
  private toFormValues(account: AccountOrContactInfo): Model {
    const { contact, loggedInUser, organization, ...model }: Model = account.toJSON();
    for (const key of ['administratorMobileNumber', 'authorMobileNumber']) {
      if (organization?.[key]) organization[key] = normalizePhoneNumber(organization[key]);
    }
    return {
      ...this.formService.getIdsFromParentObject(model),
      contact: contact && { ...this.toPersonFormValues(contact), emiratesId: contact.idNumber },
      loggedInUser: loggedInUser && this.toPersonFormValues(loggedInUser),
      organization,
      [AUTHORISATION]: toAttachmentEntries(organization?.documents?.[AUTHORISATION], true),
    };
  }

  /**
   * Converts a stored person to form values. Selected options become their IDs, except for the nationality, whose field
   * needs the whole option.
   */
  private toPersonFormValues(storedPerson: Model): Model {
    return this.formService.getIdsFromParentObject(storedPerson, ['nationality']);
  }

  protected async submitForm() {
    const isOrganisationProfile = !this.state.individual && !this.state.updateOrganizationProfile;
    if (isOrganisationProfile && !this.validateUploads()) return;
    const request = isOrganisationProfile ? this.updateOrganisation() : this.updatePerson();
    const response = await this.commonService.send(request);
    if (!isAccepted(response)) return this.showSubmitError();
    if (isOrganisationProfile) this.deleteRemovedDocuments();
    this.authService.setUserContact();
    return this.showSuccessAndNavigate(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.profileUpdatedSuccessfully',
      '/dashboard',
    );
  }

  private updatePerson() {
    const { contact, loggedInUser } = this.model();
    return this.authClient.updateContact(
      new AuthContactRequest(toPersonBody(contact ?? loggedInUser, this.formService)),
    );
  }

  private updateOrganisation() {
    const { organization, [AUTHORISATION]: files } = this.model();
    const body = {
      ...this.formService.getIdsFromParentObject({ ...organization }),
      ...this.getChangedNameParts('administrator'),
      ...this.getChangedNameParts('author'),
      documents: this.formService.getAttachmentsToUpload(files),
    };
    return this.authClient.updateOrganization(new AuthOrganizationRequest(body));
  }

  /**
   * Splits the name of a contact person into first and last name, because the back office stores the parts and the full
   * name. Returns no parts if the user has not changed the name.
   */
  private getChangedNameParts(role: 'administrator' | 'author'): Model {
    const fullName: string = this.model()['organization'][`${role}Name`];
    const storedName = this.storedAccount?.organization?.[`${role}Name`];
    if (fullName === storedName) return {};
    const [firstName, ...lastNames] = fullName.trim().split(/\s+/);
    return { [`${role}FirstName`]: firstName, [`${role}LastName`]: lastNames.join(' ') };
  }

  /** Deletes the documents that the user has removed. Must run after the save, because a failed save keeps them. */
  private deleteRemovedDocuments() {
    const remainingIds = (this.model()[AUTHORISATION] as AttachmentEntry[]).map(({ guid }) => guid);
    const storedDocuments = this.storedAccount?.organization?.documents?.[AUTHORISATION] ?? [];
    const removedDocuments = storedDocuments.filter(({ id }) => !remainingIds.includes(id!));
    for (const { id } of removedDocuments) {
      // Ignores errors, because the profile itself is already saved.
      this.documents.deleteAttachment(id).subscribe({ error: () => undefined });
    }
  }
}

export const EditProfilePageModule: Routes = [{ path: '', component: EditProfilePage }];
