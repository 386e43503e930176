import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { map, switchMap, tap } from 'rxjs';
import form from '../../../../public/assets/forms/add-new-content.json';
import { AuthClient, AuthContactRequest, AuthOrganizationMemberRequest, ContactInfo } from '../../api/auth';
import { CreateResult, isAccepted, UpdateResult } from '../../api/shared';
import { telephoneNumber } from '../../common/entries';
import { Model } from '../../forms/definition';
import { MoreFieldsDirective } from '../../forms/more-fields';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountFrameComponent, SaveOrCancelComponent } from '../account-form/account-frame.component';
import { AccountPage } from '../account-form/account-page';
import { birthdays, personLists, sentPerson } from '../account-form/person';

/** Adds a person who acts for the signed-in organisation, or changes the one whom the address names. */
@Component({
  selector: 'app-add-new-contact',
  imports: [AccountFormComponent, AccountFrameComponent, MoreFieldsDirective, SaveOrCancelComponent, TranslatePipe],
  template: `
    <app-account-frame
      [title]="'forms.headers.contact' | translate"
      [heading]="(state.edit ? 'forms.headers.updateContact' : 'forms.headers.addContact') | translate"
      [fields]="fields"
      [record]="state.edit ? member : undefined"
    >
      @if (!state.edit || member.answer()) {
        <app-account-form note="sent" [fields]="fields" [model]="model()" [state]="state" (send)="submit()">
          <app-save-or-cancel (dismiss)="navigateBack()" />
        </app-account-form>
      }
    </app-account-frame>
  `,
})
export class AddNewContactPage extends AccountPage {
  private readonly authClient = inject(AuthClient);
  private readonly id?: string = inject(ActivatedRoute).snapshot.params['id'];

  protected readonly form = form;
  protected override readonly lists = personLists();
  protected override readonly holdsEntries = true;
  readonly state = { ...birthdays(), edit: !!this.id };
  /** What the form was filled with. */
  private shown: Model = {};

  /** The stored member; without it there is nothing to change. */
  readonly member = this.loads(
    () => this.authClient.getDashboardContactsDetailsInfoById(this.id).pipe(tap((member) => this.show(member))),
    () => this.dialogs.error(),
  );

  protected override load() {
    super.load();
    if (this.id && !this.isBegun()) this.member.ask();
  }

  private show(member: ContactInfo) {
    this.keepOffered(member);
    this.model.set(this.entriesOf(member));
    this.shown = sentPerson(this.model(), this.forms);
  }

  private entriesOf(member: ContactInfo): Model {
    const mobileNumber = telephoneNumber(member.mobileNumber ?? '');
    const entries = { ...member.toJSON(), mobileNumber, emiratesId: member.idNumber || member.emiratesId };
    return this.forms.getIdsFromParentObject(entries, ['nationality']);
  }

  /** The rest of what is stored stays: somebody may have changed it since. */
  private update(id: string, entered: Model) {
    return this.authClient.getDashboardContactsDetailsInfoById(id).pipe(
      map((stored) => ({
        ...sentPerson(this.entriesOf(stored), this.forms),
        ...this.changesOf(this.shown, entered),
      })),
      switchMap((member: Model) =>
        this.authClient.updateContact(new AuthContactRequest({ ...member, id, idNumber: member['emiratesId'] })),
      ),
    );
  }

  protected async send() {
    const member = sentPerson(this.model(), this.forms);
    const answer = await this.commonService.send<CreateResult | UpdateResult | null>(
      this.id
        ? this.update(this.id, member)
        : this.authClient.addMemberToOrganization(
            new AuthOrganizationMemberRequest({ ...member, registrationType: '266990001', role: '2' }),
          ),
    );
    if (!isAccepted(answer)) return this.refuseAddress(answer);
    return this.finish(
      'forms.notifications.submit.submitSuccessMessageTitle',
      this.id
        ? 'forms.notifications.submit.contactWasSuccessfullyUpdated'
        : 'forms.notifications.submit.contactWasSuccessfullyAdded',
      '/dashboard',
    );
  }
}

export const AddNewContactPageModule: Routes = [{ path: '', component: AddNewContactPage }];
