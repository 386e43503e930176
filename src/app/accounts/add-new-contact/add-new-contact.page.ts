import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { map, Observable, of } from 'rxjs';
import form from '../../../../public/assets/forms/add-new-content.json';
import { AuthClient, AuthContactRequest, AuthOrganizationMemberRequest, ContactInfo } from '../../api/auth';
import { CreateResult, isAccepted, UpdateResult } from '../../api/shared';
import { normalizePhoneNumber } from '../../common/input-normalization';
import { trackForm } from '../../common/navigation/drafts';
import { Model } from '../../forms/form-definition';
import { LazyFieldTypesDirective } from '../../forms/lazy-field-types';
import { AccountFormComponent } from '../account-form/account-form.component';
import { AccountFrameComponent, SaveOrCancelComponent } from '../account-form/account-frame.component';
import { AccountPage } from '../account-form/account-page';
import { getBirthDateBounds, personOptionSources, toPersonBody } from '../account-form/person';

const ORGANISATION = '266990001';
const NEW_MEMBER_ROLE = '2';

/** Page that adds a member to the signed-in organisation, or edits the member whose ID is in the URL. */
@Component({
  selector: 'app-add-new-contact',
  imports: [AccountFormComponent, AccountFrameComponent, LazyFieldTypesDirective, SaveOrCancelComponent, TranslatePipe],
  template: `
    <app-account-frame
      [title]="'forms.headers.contact' | translate"
      [heading]="(state.edit ? 'forms.headers.updateContact' : 'forms.headers.addContact') | translate"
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
export class AddNewContactPage extends AccountPage {
  private readonly authClient = inject(AuthClient);
  private readonly id?: string = inject(ActivatedRoute).snapshot.params['id'];

  protected readonly form = form;
  protected override readonly optionSources = personOptionSources();
  protected override readonly trackedForm = trackForm(() => this.model());
  readonly state = { ...getBirthDateBounds(), edit: !!this.id };

  protected override loadInitialValues(): Observable<Model> {
    if (!this.id) return of({});
    return this.authClient
      .getDashboardContactsDetailsInfoById(this.id)
      .pipe(map((member) => this.toFormValues(member)));
  }

  private toFormValues(member: ContactInfo): Model {
    const mobileNumber = normalizePhoneNumber(member.mobileNumber ?? '');
    const values = { ...member.toJSON(), mobileNumber, emiratesId: member.idNumber || member.emiratesId };
    return this.formService.getIdsFromParentObject(values, ['nationality']);
  }

  private updateMember(id: string, member: Model) {
    return this.authClient.updateContact(new AuthContactRequest({ ...member, id, idNumber: member['emiratesId'] }));
  }

  private addMember(member: Model) {
    return this.authClient.addMemberToOrganization(
      new AuthOrganizationMemberRequest({ ...member, registrationType: ORGANISATION, role: NEW_MEMBER_ROLE }),
    );
  }

  protected async submitForm() {
    const member = toPersonBody(this.model(), this.formService);
    const request: Observable<CreateResult | UpdateResult | null> = this.id
      ? this.updateMember(this.id, member)
      : this.addMember(member);
    const response = await this.commonService.send(request);
    if (!isAccepted(response)) return this.showResponseError(response);
    return this.showSuccessAndNavigate(
      'forms.notifications.submit.submitSuccessMessageTitle',
      this.id
        ? 'forms.notifications.submit.contactWasSuccessfullyUpdated'
        : 'forms.notifications.submit.contactWasSuccessfullyAdded',
      '/dashboard',
    );
  }
}

export const AddNewContactPageModule: Routes = [{ path: '', component: AddNewContactPage }];
