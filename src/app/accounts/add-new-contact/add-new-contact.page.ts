/*
 * Shows one form for two tasks, and the ID in the route decides between them: with an ID the page
 * loads and updates that member, without one it starts empty and adds a member. The base class
 * loads the options and initial values, creates the fields and calls `submitForm()` for a valid
 * form. Stored data passes through `toFormValues()` on its way into the form, and `saveMember()`
 * turns the model back into a request.
 */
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
import {
  getBirthDateBounds,
  personOptionSources,
  toPersonFormValues,
  toPersonRequestBody,
} from '../account-form/person';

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
      <app-account-form [page]="this" skeleton="form-with-banner">
        <app-save-or-cancel (dismiss)="navigateBack()" />
      </app-account-form>
    </app-account-frame>
  `,
})
export class AddNewContactPage extends AccountPage {
  private readonly authClient = inject(AuthClient);
  /**
   * Read once from the snapshot, so the page stays in the same mode for as long as this instance
   * exists.
   */
  private readonly id?: string = inject(ActivatedRoute).snapshot.params['id'];

  protected readonly form = form;
  protected override readonly optionSources = personOptionSources();
  /**
   * Tracking makes this a long form for the base class: Enter does not submit it, leaving the page
   * does not clear it, and unsaved input or a draft takes precedence over the loaded values.
   */
  protected override readonly trackedForm = trackForm(() => this.model());
  /**
   * `edit` selects the heading in the template and is also available to the conditions of the form
   * definition, as are the bounds for the date of birth.
   */
  override readonly state = { ...getBirthDateBounds(), edit: !!this.id };

  protected override loadInitialValues(): Observable<Model> {
    // Must emit a value even for a new member, because the `forkJoin` of the base class emits
    // nothing if one of its sources completes without a value.
    if (!this.id) return of({});
    return this.authClient.getDashboardContactsDetailsInfoById(this.id).pipe(map(toFormValues));
  }

  protected async submitForm() {
    const response = await this.commonService.send(this.saveMember());
    // After a rejection the user stays on the page and keeps the input. The message names an email
    // address that is already taken, or else is the general submit error.
    if (!isAccepted(response)) return this.showRejection(response);
    return this.showSuccessAndNavigate(
      'forms.notifications.submit.submitSuccessMessageTitle',
      this.id
        ? 'forms.notifications.submit.contactWasSuccessfullyUpdated'
        : 'forms.notifications.submit.contactWasSuccessfullyAdded',
      '/dashboard',
    );
  }

  /** Updates the member whose ID is in the URL. Without an ID, adds a new member to the organisation. */
  private saveMember(): Observable<CreateResult | UpdateResult | null> {
    // Selected options are reduced to their IDs here, including the nationality, which the form
    // keeps as a whole option.
    const member = toPersonRequestBody(this.model());
    if (this.id) {
      // This API call expects the Emirates ID as `idNumber`, other than the one that adds a member.
      const request = new AuthContactRequest({ ...member, id: this.id, idNumber: member['emiratesId'] });
      return this.authClient.updateContact(request);
    }
    // Both constants come after the spread, so a form value with the same name cannot replace
    // them.
    return this.authClient.addMemberToOrganization(
      new AuthOrganizationMemberRequest({ ...member, registrationType: ORGANISATION, role: NEW_MEMBER_ROLE }),
    );
  }
}

/** Converts a stored member of the organisation to form values. */
const toFormValues = (member: ContactInfo): Model => ({
  ...toPersonFormValues(member.toJSON()),
  mobileNumber: normalizePhoneNumber(member.mobileNumber ?? ''),
  emiratesId: member.emiratesId || member.idNumber,
});

export const AddNewContactPageModule: Routes = [{ path: '', component: AddNewContactPage }];
