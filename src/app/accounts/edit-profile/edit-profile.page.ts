import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { concat, last, map, Observable, of, switchMap, tap } from 'rxjs';
import form from '../../../../public/assets/forms/edit-profile-form.json';
import { AccountOrContactInfo, AuthClient, AuthContactRequest, AuthOrganizationRequest } from '../../api/auth';
import { DocumentsClient } from '../../api/documents';
import { DocumentRecord, isAccepted } from '../../api/shared';
import { AuthService } from '../../common/auth/auth.service';
import { telephoneNumber } from '../../common/entries';
import { optionSet } from '../../forms/choice-lists.service';
import { Model } from '../../forms/definition';
import { AttachmentEntry, entriesOf } from '../../forms/form.service';
import { MoreFieldsDirective } from '../../forms/more-fields';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountFrameComponent, SaveOrCancelComponent } from '../account-form/account-frame.component';
import { AccountPage } from '../account-form/account-page';
import { birthdays, personLists, sentPerson } from '../account-form/person';

const AUTHORISATION = 'organizationauthority';

/**
 * Changes what the back office keeps of an account: an individual, an organisation, or, when the address names a
 * profile, the person who acts for the organisation.
 */
@Component({
  selector: 'app-edit-profile',
  imports: [AccountFormComponent, AccountFrameComponent, MoreFieldsDirective, SaveOrCancelComponent, TranslatePipe],
  template: `
    <app-account-frame
      [title]="'forms.headers.profile' | translate"
      [heading]="'forms.headers.editProfile' | translate"
      [fields]="fields"
      [record]="account"
    >
      @if (account.answer()) {
        <app-account-form note="sent" [fields]="fields" [model]="model()" [state]="state" (send)="submit()">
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
  protected override readonly lists = {
    registrationType: optionSet('Registration Type'),
    ...personLists('contact.'),
    ...personLists('loggedInUser.'),
  };
  protected override readonly holdsEntries = true;

  readonly state = {
    ...birthdays(),
    attachmentEntityName: 'account',
    individual: false,
    updateOrganizationProfile: false,
  };
  /** What the form was filled with. */
  private shown: Model = {};
  /** The stored account; without it there is nothing to change. */
  readonly account = this.loads(
    () => this.authClient.getAccountOrContactInfo().pipe(tap((account) => this.show(account))),
    () => this.dialogs.error(),
  );

  protected override load() {
    super.load();
    if (!this.isBegun()) this.account.ask();
  }

  private show(account: AccountOrContactInfo) {
    const { contact, loggedInUser, organization } = account;
    const ofPerson = !contact && !!this.route.snapshot.params['name'];
    if (!contact && !(organization && (loggedInUser || !ofPerson))) throw new Error('This is no account.');
    this.state.individual = !!contact;
    this.state.updateOrganizationProfile = ofPerson;
    this.keepOffered(account);
    this.model.set(this.entriesOf(account));
    this.shown = this.sentOf(this.model());
  }

  private entriesOf(account: AccountOrContactInfo): Model {
    const { contact, loggedInUser, organization, ...model }: Model = account.toJSON();
    for (const key of ['administratorMobileNumber', 'authorMobileNumber'])
      if (organization?.[key]) organization[key] = telephoneNumber(organization[key]);
    return {
      ...this.forms.getIdsFromParentObject(model),
      contact: contact && { ...this.personOf(contact), emiratesId: contact.idNumber },
      loggedInUser: loggedInUser && this.personOf(loggedInUser),
      organization,
      [AUTHORISATION]: entriesOf(organization?.documents?.[AUTHORISATION], true),
    };
  }

  /** Wheels hold the value of a choice, the list of nationalities the whole choice. */
  private personOf(person: Model): Model {
    return this.forms.getIdsFromParentObject(person, ['nationality']);
  }

  private get isOfOrganisation(): boolean {
    return !this.state.individual && !this.state.updateOrganizationProfile;
  }

  /** The record that the page changes, as it is sent. */
  private sentOf({ contact, loggedInUser, organization }: Model): Model {
    return this.isOfOrganisation
      ? this.forms.getIdsFromParentObject({ ...organization })
      : sentPerson(contact ?? loggedInUser, this.forms);
  }

  protected async send() {
    if (this.isOfOrganisation && !this.hasFiles()) return;
    const changes = this.changesOf(this.shown, this.sentOf(this.model()));
    const answer = await this.post(
      // the rest of what is stored stays: somebody may have changed it since
      this.authClient.getAccountOrContactInfo().pipe(
        switchMap((account) => this.clearPapers(account).pipe(map(() => account))),
        switchMap((account) => this.update({ ...this.sentOf(this.entriesOf(account)), ...changes }, changes)),
      ),
    );
    if (!isAccepted(answer)) return this.refuse();
    this.authService.setUserContact();
    return this.finish(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.profileUpdatedSuccessfully',
      '/dashboard',
    );
  }

  /** Deletes the papers that the person has taken out and the organisation still has. */
  private clearPapers({ organization }: AccountOrContactInfo): Observable<unknown> {
    const idsOf = (papers: DocumentRecord[] = []) => papers.map(({ id }) => id!);
    const held = (this.model()[AUTHORISATION] ?? []).map(({ guid }: AttachmentEntry) => guid);
    const shown = idsOf(this.account.answer()?.organization?.documents?.[AUTHORISATION]);
    const stored = idsOf(organization?.documents?.[AUTHORISATION]);
    const gone = stored.filter((id) => shown.includes(id) && !held.includes(id));
    return concat(of(null), ...gone.map((id) => this.documents.deleteAttachment(id))).pipe(last());
  }

  private update(record: Model, changes: Model) {
    if (!this.isOfOrganisation) return this.authClient.updateContact(new AuthContactRequest(record));
    const documents = this.forms.getAttachmentsToUpload(this.model()[AUTHORISATION]);
    const names = { ...namesOf('administrator', changes), ...namesOf('author', changes) };
    return this.authClient.updateOrganization(new AuthOrganizationRequest({ ...record, ...names, documents }));
  }
}

/** A new name goes along in its parts, too: the first word and the rest. */
function namesOf(who: 'administrator' | 'author', changes: Model): Model {
  const [firstName, ...others] = changes[`${who}Name`]?.trim().split(/\s+/) ?? [];
  return firstName ? { [`${who}FirstName`]: firstName, [`${who}LastName`]: others.join(' ') } : {};
}

export const EditProfilePageModule: Routes = [{ path: '', component: EditProfilePage }];
