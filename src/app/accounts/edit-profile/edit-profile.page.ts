import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { map, Observable, tap } from 'rxjs';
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
  /** Property of the account with the record that the user edits. */
  private editedRecord: 'contact' | 'organization' | 'loggedInUser' = 'contact';

  protected override loadInitialValues(): Observable<Model> {
    return this.authClient.getAccountOrContactInfo().pipe(
      tap((account) => this.setEditedRecord(account)),
      map((account) => this.toFormValues(account)),
    );
  }

  /**
   * Individuals edit their `contact`. Organisations edit their own record, or the person who is signed in for them
   * (`loggedInUser`).
   */
  private setEditedRecord(account: AccountOrContactInfo) {
    const recordOfOrganisation = this.isOrganisationUserRoute ? 'loggedInUser' : 'organization';
    this.editedRecord = account.contact ? 'contact' : recordOfOrganisation;
    if (!account[this.editedRecord]) throw new Error('The response does not contain the record that the user edits.');
    this.storedAccount = account;
    // The form shows only the fields of the edited record.
    this.state.individual = this.editedRecord === 'contact';
    this.state.updateOrganizationProfile = this.editedRecord === 'loggedInUser';
  }

  /** Converts the edited record of the stored account to form values. */
  private toFormValues(account: AccountOrContactInfo): Model {
    const { registrationType, contact, loggedInUser, organization }: Model = account.toJSON();
    switch (this.editedRecord) {
      case 'contact': {
        const person = { ...this.toPersonFormValues(contact), emiratesId: contact.idNumber };
        return { registrationType: registrationType?.value, contact: person };
      }
      case 'loggedInUser':
        return { loggedInUser: this.toPersonFormValues(loggedInUser) };
      case 'organization':
        return toOrganisationFormValues(organization);
    }
  }

  /**
   * Converts a stored person to form values. Selected options become their IDs, except for the nationality, whose field
   * needs the whole option.
   */
  private toPersonFormValues(storedPerson: Model): Model {
    return this.formService.getIdsFromParentObject(storedPerson, ['nationality']);
  }

  protected async submitForm() {
    const isOrganisation = this.editedRecord === 'organization';
    if (isOrganisation && !this.validateUploads()) return;
    const request = isOrganisation ? this.updateOrganisation() : this.updatePerson();
    const response = await this.commonService.send(request);
    if (!isAccepted(response)) return this.showSubmitError();
    if (isOrganisation) this.deleteRemovedDocuments();
    this.authService.setUserContact();
    return this.showSuccessAndNavigate(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.profileUpdatedSuccessfully',
      '/dashboard',
    );
  }

  private updatePerson() {
    const person = this.model()[this.editedRecord];
    return this.authClient.updateContact(new AuthContactRequest(toPersonBody(person, this.formService)));
  }

  private updateOrganisation() {
    const { organization, [AUTHORISATION]: files } = this.model();
    const organisationWithOptionIds = this.formService.getIdsFromParentObject({ ...organization });
    const body = {
      ...organisationWithOptionIds,
      ...this.getChangedNameParts('administrator'),
      ...this.getChangedNameParts('author'),
      documents: this.formService.getAttachmentsToUpload(files),
    };
    return this.authClient.updateOrganization(new AuthOrganizationRequest(body));
  }

  /**
   * Splits the name of a contact person into first and last name, because the back office stores the parts and the full
   * name. Returns no parts if the user has not changed the name, so that the stored parts stay as they are.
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

/** Converts a stored organisation to form values. Phone numbers get the format of the form fields. */
function toOrganisationFormValues(storedOrganisation: Model): Model {
  const organization = { ...storedOrganisation };
  for (const key of ['administratorMobileNumber', 'authorMobileNumber']) {
    if (organization[key]) organization[key] = normalizePhoneNumber(organization[key]);
  }
  const documents = organization['documents']?.[AUTHORISATION];
  // "true" marks the documents as stored, so that the app does not submit them again.
  return { organization, [AUTHORISATION]: toAttachmentEntries(documents, true) };
}

export const EditProfilePageModule: Routes = [{ path: '', component: EditProfilePage }];
