import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RegisterModifyExternalCharitysClient,
  RegisterModifyExternalCharitysRequestDetail,
} from '../../../api/register-modify-external-charitys';
import { Model } from '../../../forms/form-definition';
import { notApproved, RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { BoardMemberList } from '../external-charity/board';
import { BoardMemberListComponent } from '../external-charity/board.component';
import { definition } from './register-new-external-charity.definition';

/** Page where a charity registers an external charity for a cooperation, or modifies the registration. */
@Component({
  selector: 'app-register-new-external-charity',
  imports: [BoardMemberListComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this">
      <app-board [board]="boardMemberList" [removable]="boardMemberList.isEditable && !isModification()" />
    </app-request-form>
  `,
})
export class RegisterNewExternalCharityPage extends RequestPage<RegisterModifyExternalCharitysRequestDetail> {
  protected readonly boardMemberList = new BoardMemberList(this);

  override readonly config: RequestConfig<RegisterModifyExternalCharitysRequestDetail> = {
    service: 'RegisterNewExternalCharity',
    entityName: 'qz_nm_externalcooperation',
    client: inject(RegisterModifyExternalCharitysClient),
    titles: {
      new: 'forms.headers.registerNewExternalCharity',
      modify: 'forms.headers.registerNewExternalCharityModifyExternalCharityInformation',
      ...submittedTitles('forms.headers.externalCharityModifyExternalCharityInformation'),
    },
    slugs: { modify: 'modify-external-charity-infromation' },
    accountMapping: { date: 'today', applicantName: 'loggedInUser.fullName', associationName: 'organization.name' },
    definitions: { new: () => definition(this.boardMemberList) },
    actionNeeded: { new: '1', modify: '4' },
    blockingErrors: [notApproved, { appliesTo: ({ canRenew }) => canRenew, message: 'canModifyExternalCharity' }],
  };

  /** Whether the request modifies the data of a registered charity. */
  protected readonly isModification = computed(
    () => this.mode() === 'modify' || this.requestedAction() === this.formService.actionNeeded.Modify,
  );

  /** Adds data for the conditions in the form definition, which decide what the user can edit. */
  protected override getFormlyFormState() {
    const isNewRegistration = this.requestedAction() === this.formService.actionNeeded.New;
    const isSubmittedModification = this.isSubmittedRequest() && !isNewRegistration;
    return {
      ...super.getFormlyFormState(),
      modify: this.isModification(),
      disabled: isSubmittedModification,
      updateMemberData: this.boardMemberList.isEditingMember,
    };
  }

  protected override hasPermitNumberField() {
    return this.isModification();
  }

  /** Returns the form values that differ from the stored data of the external charity. */
  protected override getFormValuesFromStoredRequest(charity: RegisterModifyExternalCharitysRequestDetail): Model {
    const today = new Date();
    const formValues: Model = {
      // The request contains an empty list, because only the department adds the issued permit.
      permitdocument: [],
      // If the charity has no expiry date, the request contains today's date.
      licenseDateExpiry: (charity.licenseDateExpiry ?? today).toISOString(),
      boardOfDirectorsCooperating: this.boardMemberList.createMemberRows(charity.boardOfDirectorsCooperating),
    };
    if (!this.isSubmittedRequest()) return formValues;
    // A corrected request still asks for the same action: to register the charity or to modify its data.
    return { ...formValues, actionNeeded: this.requestedAction() };
  }

  /** Returns the first error that prevents a submit, and focuses the field that the user must correct. */
  protected override getSubmitErrorKey(): string | undefined {
    return (
      this.boardMemberList.focusMissingRow() ??
      this.focusFirstUploadError() ??
      this.boardMemberList.getMissingDocumentErrorKey()
    );
  }
}

export const RegisterNewExternalCharityPageModule: Routes = [{ path: '', component: RegisterNewExternalCharityPage }];
