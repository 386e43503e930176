import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { concat, last, Observable, of, switchMap, tap } from 'rxjs';
import form from '../../../../public/assets/forms/edit-profile-form.json';
import { AccountOrContactInfo, AuthClient, AuthContactRequest, AuthOrganizationRequest } from '../../api/auth';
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

  protected readonly form = form;
  protected override readonly lists = {
    registrationType: optionSet('Registration Type'),
    ...personLists('contact.'),
    ...personLists('loggedInUser.'),
  };
  protected override readonly files = [AUTHORISATION];
  protected override readonly holdsEntries = true;

  readonly state = {
    ...birthdays(),
    attachmentEntityName: 'account',
    individual: false,
    updateOrganizationProfile: false,
  };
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
    this.keepOffered(account);
    const { contact, loggedInUser, organization, ...model }: Model = account.toJSON();
    const ofPerson = !contact && !!this.route.snapshot.params['name'];
    if (!contact && !(organization && (loggedInUser || !ofPerson))) throw new Error('This is no account.');
    this.state.individual = !!contact;
    this.state.updateOrganizationProfile = ofPerson;
    for (const key of ['administratorMobileNumber', 'authorMobileNumber'])
      if (organization?.[key]) organization[key] = telephoneNumber(organization[key]);
    this.model.set({
      ...this.forms.getIdsFromParentObject(model),
      contact: contact && { ...this.personOf(contact), emiratesId: contact.idNumber },
      loggedInUser: loggedInUser && this.personOf(loggedInUser),
      organization,
      [AUTHORISATION]: entriesOf(organization?.documents?.[AUTHORISATION], true),
    });
  }

  /** Wheels hold the value of a choice, the list of nationalities the whole choice. */
  private personOf(person: Model): Model {
    return this.forms.getIdsFromParentObject(person, ['nationality']);
  }

  protected async send() {
    const ofOrganisation = !this.state.individual && !this.state.updateOrganizationProfile;
    if (ofOrganisation && !this.hasFiles()) return;
    const answer = await this.commonService.send(ofOrganisation ? this.updateOrganisation() : this.updatePerson());
    if (!isAccepted(answer)) return this.refuse();
    this.authService.setUserContact();
    return this.finish(
      'forms.notifications.submit.submitSuccessMessageTitle',
      'forms.notifications.submit.profileUpdatedSuccessfully',
      '/dashboard',
    );
  }

  private updatePerson() {
    const { contact, loggedInUser } = this.model();
    return this.authClient.updateContact(new AuthContactRequest(sentPerson(contact ?? loggedInUser, this.forms)));
  }

  private updateOrganisation() {
    const { organization, [AUTHORISATION]: files } = this.model();
    const stored = this.forms.getIdsFromParentObject({ ...organization });
    const documents = this.forms.getAttachmentsToUpload(files);
    return this.authClient.getAccountOrContactInfo().pipe(
      switchMap((account) => this.clearPapers(account)),
      switchMap(() => this.authClient.updateOrganization(new AuthOrganizationRequest({ ...stored, documents }))),
    );
  }

  /** Deletes the papers that the person has taken out and the organisation still has. */
  private clearPapers({ organization }: AccountOrContactInfo): Observable<unknown> {
    const idsOf = (papers: DocumentRecord[] = []) => papers.map(({ id }) => id!);
    const held = this.model()[AUTHORISATION].map(({ guid }: AttachmentEntry) => guid);
    const shown = idsOf(this.account.answer()?.organization?.documents?.[AUTHORISATION]);
    const gone = idsOf(organization?.documents?.[AUTHORISATION]).filter(
      (id) => shown.includes(id) && !held.includes(id),
    );
    return concat(of(null), ...gone.map((id) => this.documents.deleteAttachment(id))).pipe(last());
  }
}

export const EditProfilePageModule: Routes = [{ path: '', component: EditProfilePage }];
