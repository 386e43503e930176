import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { Observable, switchMap, tap } from 'rxjs';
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
      [fields]="fields"
      [record]="state.edit ? member : undefined"
    >
      @if (!state.edit || member.value()) {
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
export class AddNewContactPage extends AccountPage {
  private readonly authClient = inject(AuthClient);
  private readonly id?: string = inject(ActivatedRoute).snapshot.params['id'];

  protected readonly form = form;
  protected override readonly optionSources = personOptionSources();
  protected override readonly trackedForm = trackForm(() => this.model());
  readonly state = { ...getBirthDateBounds(), edit: !!this.id };
  /** Request body with the values that were stored before the user edited them. */
  private initialBody: Model = {};

  /** Loads the member of the organisation whom the user edits. The form is hidden until the member has loaded. */
  readonly member = this.createLoader(() =>
    this.authClient.getDashboardContactsDetailsInfoById(this.id).pipe(tap((member) => this.fillForm(member))),
  );

  protected override loadPageData() {
    super.loadPageData();
    if (this.trackedForm.isUnsaved) return;
    if (this.id) this.member.load();
    else this.restoreDraft();
  }

  private fillForm(storedMember: ContactInfo) {
    this.addStoredOptionsToSelectFields(storedMember);
    this.model.set(this.toFormValues(storedMember));
    this.initialBody = toPersonBody(this.model(), this.formService);
    this.restoreDraft();
  }

  private toFormValues(member: ContactInfo): Model {
    const mobileNumber = normalizePhoneNumber(member.mobileNumber ?? '');
    const values = { ...member.toJSON(), mobileNumber, emiratesId: member.idNumber || member.emiratesId };
    return this.formService.getIdsFromParentObject(values, ['nationality']);
  }

  /**
   * Saves the user's changes. Loads the stored member again first, because another user may have changed other values
   * meanwhile.
   */
  private updateMember(memberId: string, requestBody: Model) {
    return this.authClient.getDashboardContactsDetailsInfoById(memberId).pipe(
      switchMap((storedMember) => {
        const storedBody = toPersonBody(this.toFormValues(storedMember), this.formService);
        const member: Model = { ...storedBody, ...this.getChangedValues(this.initialBody, requestBody) };
        return this.authClient.updateContact(
          new AuthContactRequest({ ...member, id: memberId, idNumber: member['emiratesId'] }),
        );
      }),
    );
  }

  private addMember(requestBody: Model) {
    const member = { ...requestBody, registrationType: ORGANISATION, role: NEW_MEMBER_ROLE };
    return this.authClient.addMemberToOrganization(new AuthOrganizationMemberRequest(member));
  }

  protected async submitForm() {
    const body = toPersonBody(this.model(), this.formService);
    const request: Observable<CreateResult | UpdateResult | null> = this.id
      ? this.updateMember(this.id, body)
      : this.addMember(body);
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
