import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { concat, last, map, Observable, of, switchMap, tap } from 'rxjs';
import form from '../../../../public/assets/forms/edit-profile-form.json';
import { AccountOrContactInfo, AuthClient, AuthContactRequest, AuthOrganizationRequest } from '../../api/auth';
import { DocumentsClient } from '../../api/documents';
import { DocumentRecord, isAccepted } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { normalizePhoneNumber } from '../../common/input-normalization';
import { trackForm } from '../../common/navigation/drafts';
import { optionSet } from '../../forms/option-lists.service';
import { Model } from '../../forms/form-definition';
import { AttachmentEntry, toAttachmentEntries } from '../../forms/form.service';
import { LazyFieldTypesDirective } from '../../forms/lazy-field-types';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountFrameComponent, SaveOrCancelComponent } from '../account-form/account-frame.component';
import { AccountPage } from '../account-form/account-page';
import { getBirthDateBounds, personOptionSources, toPersonBody } from '../account-form/person';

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
      [fields]="fields"
      [record]="account"
    >
      @if (account.value()) {
        <app-account-form
          missingFieldsNote="sent"
          [fields]="fields"
          [model]="model()"
          [state]="state"
          (send)="submit()"
        >
          <app-save-or-cancel (dismiss)="navigateBack()" />
        </app-account-form>
      }
    </app-account-frame>
  `,
})
export class EditProfilePage extends AccountPage {
  private readonly route = inject(ActivatedRoute);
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
  /** Request body with the values that were stored before the user edited them. */
  private initialBody: Model = {};
  /** Loads the account that the user edits. The form is hidden until the account has loaded. */
  readonly account = this.createLoader(() =>
    this.authClient.getAccountOrContactInfo().pipe(tap((account) => this.fillForm(account))),
  );

  protected override loadPageData() {
    super.loadPageData();
    if (!this.trackedForm.isUnsaved) this.account.load();
  }

  private fillForm(account: AccountOrContactInfo) {
    const { contact, loggedInUser, organization } = account;
    const isOrganisationUser = !contact && !!this.route.snapshot.params['name'];
    const isComplete = isOrganisationUser ? !!organization && !!loggedInUser : !!contact || !!organization;
    if (!isComplete) throw new Error('The response does not contain the account that the user edits.');
    this.state.individual = !!contact;
    this.state.updateOrganizationProfile = isOrganisationUser;
    this.addStoredOptionsToSelectFields(account);
    this.model.set(this.toFormValues(account));
    this.initialBody = this.toRequestBody(this.model());
    this.restoreDraft();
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

  private get isOrganisationProfile(): boolean {
    return !this.state.individual && !this.state.updateOrganizationProfile;
  }

  /** Converts the form values to a request body with the data of either the organisation or the person. */
  private toRequestBody({ contact, loggedInUser, organization }: Model): Model {
    if (this.isOrganisationProfile) return this.formService.getIdsFromParentObject({ ...organization });
    return toPersonBody(contact ?? loggedInUser, this.formService);
  }

  protected async submitForm() {
    if (this.isOrganisationProfile && !this.validateUploads()) return;
    const changes = this.getChangedValues(this.initialBody, this.toRequestBody(this.model()));
    const response = await this.sendRequestWithFiles(this.saveChanges(changes));
    if (!isAccepted(response)) return this.showSubmitError();
    this.authService.setUserContact();
    return this.showSuccessAndNavigate(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.profileUpdatedSuccessfully',
      '/dashboard',
    );
  }

  /**
   * Saves the user's changes. Loads the stored account again first, because another user may have changed other values
   * meanwhile.
   */
  private saveChanges(changes: Model) {
    return this.authClient.getAccountOrContactInfo().pipe(
      switchMap((account) => this.deleteRemovedDocuments(account).pipe(map(() => account))),
      switchMap((account) => {
        const storedBody = this.toRequestBody(this.toFormValues(account));
        return this.saveAccount({ ...storedBody, ...changes }, changes);
      }),
    );
  }

  /** Deletes the documents that the user has removed from the form, if the back office still has them. */
  private deleteRemovedDocuments({ organization }: AccountOrContactInfo): Observable<unknown> {
    const getIds = (documents: DocumentRecord[] = []) => documents.map(({ id }) => id!);
    const remainingIds = (this.model()[AUTHORISATION] ?? []).map(({ guid }: AttachmentEntry) => guid);
    const initialIds = getIds(this.account.value()?.organization?.documents?.[AUTHORISATION]);
    const storedIds = getIds(organization?.documents?.[AUTHORISATION]);
    const removedIds = initialIds.filter((id) => !remainingIds.includes(id));
    // Another user may have deleted some of these documents already.
    const idsToDelete = storedIds.filter((id) => removedIds.includes(id));
    const deletions = idsToDelete.map((id) => this.documents.deleteAttachment(id));
    // `of(null)` makes the Observable emit even if there is nothing to delete.
    return concat(of(null), ...deletions).pipe(last());
  }

  private saveAccount(requestBody: Model, changes: Model) {
    if (!this.isOrganisationProfile) return this.authClient.updateContact(new AuthContactRequest(requestBody));
    const documents = this.formService.getAttachmentsToUpload(this.model()[AUTHORISATION]);
    const names = { ...getNameParts('administrator', changes), ...getNameParts('author', changes) };
    return this.authClient.updateOrganization(new AuthOrganizationRequest({ ...requestBody, ...names, documents }));
  }
}

/**
 * Splits a changed full name into first and last name. Returns an empty object if the user has not changed the name.
 */
function getNameParts(role: 'administrator' | 'author', changes: Model): Model {
  const fullName: string | undefined = changes[`${role}Name`]?.trim();
  if (!fullName) return {};
  const [firstName, ...lastNames] = fullName.split(/\s+/);
  return { [`${role}FirstName`]: firstName, [`${role}LastName`]: lastNames.join(' ') };
}

export const EditProfilePageModule: Routes = [{ path: '', component: EditProfilePage }];
