import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { map, Observable, tap } from 'rxjs';
import form from '../../../../public/assets/forms/edit-profile-form.json';
import {
  AccountOrContactInfo,
  AuthClient,
  AuthContactRequest,
  AuthOrganizationRequest,
  OrganizationInfo,
} from '../../api/auth';
import { DocumentsClient } from '../../api/documents';
import { isAccepted, UpdateResult } from '../../api/shared';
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
import {
  getBirthDateBounds,
  personOptionSources,
  replaceOptionsByIds,
  toPersonFormValues,
  toPersonRequestBody,
} from '../account-form/person';

/** Key of the file field, and name of the document type in the back office. */
const AUTHORISATION = 'organizationauthority';

/**
 * Property of the account with the record that the user edits. Individuals edit their `contact`. Organisations edit their
 * own record (`organization`), or the person who is signed in for them (`loggedInUser`).
 */
type EditedRecord = 'contact' | 'organization' | 'loggedInUser';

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
      <app-account-form [page]="this" skeleton="form-with-banner">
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

  override readonly state = {
    ...getBirthDateBounds(),
    attachmentEntityName: 'account',
    individual: false,
    updateOrganizationProfile: false,
    /** Whether the account of an individual already contains an ID number, which the user cannot change. */
    hasIdNumber: false,
  };
  /** The organisation without the changes of the user. Undefined for individuals. */
  private storedOrganisation?: OrganizationInfo;
  private editedRecord: EditedRecord = 'contact';

  /** Loads the account. Then shows the fields and values of the record that the user edits. */
  protected override loadInitialValues(): Observable<Model> {
    return this.authClient.getAccountOrContactInfo().pipe(
      tap((account) => {
        this.storedOrganisation = account.organization;
        this.editedRecord = this.getEditedRecord(account);
        this.showFieldsOf(this.editedRecord);
        this.state.hasIdNumber = !!account.contact?.idNumber;
      }),
      map((account) => this.toFormValues(account.toJSON())),
    );
  }

  private getEditedRecord({ contact }: AccountOrContactInfo): EditedRecord {
    const isIndividual = !!contact;
    if (isIndividual) return 'contact';
    return this.isOrganisationUserRoute ? 'loggedInUser' : 'organization';
  }

  /** The form definition contains the fields of all records. It shows those of the edited record. */
  private showFieldsOf(editedRecord: EditedRecord) {
    this.state.individual = editedRecord === 'contact';
    this.state.updateOrganizationProfile = editedRecord === 'loggedInUser';
  }

  /** Converts the edited record of the stored account to form values. Fails if the account does not contain it. */
  private toFormValues({ registrationType, contact, loggedInUser, organization }: Model): Model {
    switch (this.editedRecord) {
      case 'contact': {
        // Only individuals see their ID number and the type of their account.
        const person = { ...toPersonFormValues(contact), emiratesId: contact.idNumber };
        return { registrationType: registrationType?.value, contact: person };
      }
      case 'loggedInUser':
        // The person who is signed in for an organisation.
        return { loggedInUser: toPersonFormValues(loggedInUser) };
      case 'organization':
        return toOrganisationFormValues(organization);
    }
  }

  protected async submitForm() {
    const isOrganisation = this.editedRecord === 'organization';
    if (isOrganisation && !this.validateUploads()) return;
    const request = isOrganisation ? this.updateOrganisation() : this.updatePerson();
    const response = await this.commonService.send(request);
    if (!isAccepted(response)) return this.showSubmitError();
    // Loads the account again, because other pages also show it.
    this.authService.setUserContact();
    return this.showSuccessAndNavigate(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.profileUpdatedSuccessfully',
      '/dashboard',
    );
  }

  private updatePerson(): Observable<UpdateResult | null> {
    const person = toPersonRequestBody(this.model()[this.editedRecord]);
    // The API expects the ID number in both properties. The form of individuals has it only in `emiratesId`.
    if (this.editedRecord === 'contact') person['idNumber'] = person['emiratesId'];
    return this.authClient.updateContact(new AuthContactRequest(person));
  }

  /** Saves the organisation, and then deletes the documents that the user has removed. */
  private updateOrganisation(): Observable<UpdateResult | null> {
    const { organization, [AUTHORISATION]: remainingFiles } = this.model();
    const request = new AuthOrganizationRequest({
      ...replaceOptionsByIds(organization),
      ...this.splitChangedNames(organization),
      documents: this.formService.getAttachmentsToUpload(remainingFiles),
    });
    return this.authClient.updateOrganization(request).pipe(
      tap((response) => {
        if (isAccepted(response)) this.deleteRemovedDocuments(remainingFiles);
      }),
    );
  }

  /**
   * Returns the new first and last names, because the form contains only the full names. Leaves out unchanged names: their
   * stored first name may have two words, which `splitName()` would separate.
   */
  private splitChangedNames({ administratorName, authorName }: Model): Model {
    const changedNames: Model = {};
    if (administratorName !== this.storedOrganisation?.administratorName) {
      const [administratorFirstName, administratorLastName] = splitName(administratorName);
      Object.assign(changedNames, { administratorFirstName, administratorLastName });
    }
    if (authorName !== this.storedOrganisation?.authorName) {
      const [authorFirstName, authorLastName] = splitName(authorName);
      Object.assign(changedNames, { authorFirstName, authorLastName });
    }
    return changedNames;
  }

  /** Deletes documents in the background. Ignores errors, because the profile itself is already saved. */
  private deleteRemovedDocuments(remainingFiles: AttachmentEntry[]) {
    const remainingIds = remainingFiles.map(({ guid }) => guid);
    const storedDocuments = this.storedOrganisation?.documents?.[AUTHORISATION] ?? [];
    const removedDocuments = storedDocuments.filter(({ id }) => !remainingIds.includes(id!));
    for (const { id } of removedDocuments) this.documents.deleteAttachment(id).subscribe({ error: () => undefined });
  }
}

/** Splits a full name into the first name and the rest. */
function splitName(fullName = ''): [string, string] {
  const [firstName, ...lastNames] = fullName.trim().split(/\s+/);
  return [firstName, lastNames.join(' ')];
}

/** Converts a stored organisation to form values. Its documents are in a file field of their own. */
function toOrganisationFormValues(storedOrganisation: Model): Model {
  const { documents, ...details } = storedOrganisation;
  const { administratorMobileNumber, authorMobileNumber } = details;
  const organization = {
    ...details,
    administratorMobileNumber: administratorMobileNumber && normalizePhoneNumber(administratorMobileNumber),
    authorMobileNumber: authorMobileNumber && normalizePhoneNumber(authorMobileNumber),
  };
  // The app does not submit uploaded files again.
  const areUploaded = true;
  const files = toAttachmentEntries(documents?.[AUTHORISATION], areUploaded);
  return { organization, [AUTHORISATION]: files };
}

export const EditProfilePageModule: Routes = [{ path: '', component: EditProfilePage }];
