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
 * Changes what the back office keeps of an account: an individual, an organisation, or, when the address names a
 * profile, the person who acts for the organisation.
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
  protected override readonly warnsAboutUnsavedChanges = true;

  readonly state = {
    ...getBirthDateBounds(),
    attachmentEntityName: 'account',
    individual: false,
    updateOrganizationProfile: false,
  };
  /** What the form was filled with. */
  private initialBody: Model = {};
  /** The stored account; without it there is nothing to change. */
  readonly account = this.createLoader(
    () => this.authClient.getAccountOrContactInfo().pipe(tap((account) => this.fillForm(account))),
    () => this.dialogs.showError(),
  );

  protected override load() {
    super.load();
    if (!this.hasUnsavedChanges()) this.account.load();
  }

  private fillForm(account: AccountOrContactInfo) {
    const { contact, loggedInUser, organization } = account;
    const isOrganisationUser = !contact && !!this.route.snapshot.params['name'];
    const hasEditedRecord = isOrganisationUser ? organization && loggedInUser : contact || organization;
    if (!hasEditedRecord) throw new Error('The response contains no account.');
    this.state.individual = !!contact;
    this.state.updateOrganizationProfile = isOrganisationUser;
    this.keepStoredOptions(account);
    this.model.set(this.toFormValues(account));
    this.initialBody = this.toRequestBody(this.model());
  }

  private toFormValues(account: AccountOrContactInfo): Model {
    const { contact, loggedInUser, organization, ...model }: Model = account.toJSON();
    for (const key of ['administratorMobileNumber', 'authorMobileNumber']) {
      if (organization?.[key]) organization[key] = normalizePhoneNumber(organization[key]);
    }
    return {
      ...this.formService.getIdsFromParentObject(model),
      contact: contact && { ...this.toPersonValues(contact), emiratesId: contact.idNumber },
      loggedInUser: loggedInUser && this.toPersonValues(loggedInUser),
      organization,
      [AUTHORISATION]: toAttachmentEntries(organization?.documents?.[AUTHORISATION], true),
    };
  }

  /** Wheels hold the value of a choice, the list of nationalities the whole choice. */
  private toPersonValues(person: Model): Model {
    return this.formService.getIdsFromParentObject(person, ['nationality']);
  }

  private get isOrganisationProfile(): boolean {
    return !this.state.individual && !this.state.updateOrganizationProfile;
  }

  /** The record that the page changes, as it is sent. */
  private toRequestBody({ contact, loggedInUser, organization }: Model): Model {
    if (this.isOrganisationProfile) return this.formService.getIdsFromParentObject({ ...organization });
    return toPersonBody(contact ?? loggedInUser, this.formService);
  }

  protected async submitForm() {
    if (this.isOrganisationProfile && !this.validateUploads()) return;
    const changes = this.getChanges(this.initialBody, this.toRequestBody(this.model()));
    const response = await this.sendWithFiles(this.saveChanges(changes));
    if (!isAccepted(response)) return this.showSubmitError();
    this.authService.setUserContact();
    return this.showSuccess(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.profileUpdatedSuccessfully',
      '/dashboard',
    );
  }

  /** Applies the user's changes to the latest stored account, because another user may have changed it meanwhile. */
  private saveChanges(changes: Model) {
    return this.authClient.getAccountOrContactInfo().pipe(
      switchMap((account) => this.deleteRemovedDocuments(account).pipe(map(() => account))),
      switchMap((account) => {
        const storedBody = this.toRequestBody(this.toFormValues(account));
        return this.sendUpdate({ ...storedBody, ...changes }, changes);
      }),
    );
  }

  /** Deletes the papers that the person has taken out and the organisation still has. */
  private deleteRemovedDocuments({ organization }: AccountOrContactInfo): Observable<unknown> {
    const getIds = (documents: DocumentRecord[] = []) => documents.map(({ id }) => id!);
    const remainingIds = (this.model()[AUTHORISATION] ?? []).map(({ guid }: AttachmentEntry) => guid);
    const initialIds = getIds(this.account.value()?.organization?.documents?.[AUTHORISATION]);
    const storedIds = getIds(organization?.documents?.[AUTHORISATION]);
    const removedIds = storedIds.filter((id) => initialIds.includes(id) && !remainingIds.includes(id));
    const deletions = removedIds.map((id) => this.documents.deleteAttachment(id));
    // With `of(null)`, the Observable also emits if there is nothing to delete.
    return concat(of(null), ...deletions).pipe(last());
  }

  private sendUpdate(record: Model, changes: Model) {
    if (!this.isOrganisationProfile) return this.authClient.updateContact(new AuthContactRequest(record));
    const documents = this.formService.getAttachmentsToUpload(this.model()[AUTHORISATION]);
    const names = { ...getNameParts('administrator', changes), ...getNameParts('author', changes) };
    return this.authClient.updateOrganization(new AuthOrganizationRequest({ ...record, ...names, documents }));
  }
}

/** A new name goes along in its parts, too: the first word and the rest. */
function getNameParts(role: 'administrator' | 'author', changes: Model): Model {
  const fullName: string | undefined = changes[`${role}Name`]?.trim();
  if (!fullName) return {};
  const [firstName, ...lastNames] = fullName.split(/\s+/);
  return { [`${role}FirstName`]: firstName, [`${role}LastName`]: lastNames.join(' ') };
}

export const EditProfilePageModule: Routes = [{ path: '', component: EditProfilePage }];
