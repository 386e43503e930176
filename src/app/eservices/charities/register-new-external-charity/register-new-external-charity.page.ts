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
    actionNeeded: { new: '1', modify: '4', correction: '1' },
    blockingErrors: [notApproved, { appliesTo: ({ canRenew }) => canRenew, message: 'canModifyExternalCharity' }],
  };

  /** Whether the user modifies the data of a registered charity. Also true for a submitted modification. */
  protected readonly isModification = computed(
    () => this.mode() === 'modify' || this.requestedAction() === this.formService.actionNeeded.Modify,
  );

  /** Returns the data for the conditions in the form definition. */
  protected override getFormlyFormState() {
    return {
      ...super.getFormlyFormState(),
      modify: this.isModification(),
      // Shows the fields in which the user changes a board member.
      updateMemberData: this.boardMemberList.isEditingMember,
    };
  }

  protected override hasPermitNumberField() {
    return this.isModification();
  }

  /** Submits the correction of a modification as a modification again. */
  protected override getActionCode() {
    return this.isModification() ? this.formService.actionNeeded.Modify : super.getActionCode();
  }

  /** Returns the values whose format differs between the stored charity and the form. The page copies all others. */
  protected override getFormValuesFromStoredRequest(charity: RegisterModifyExternalCharitysRequestDetail): Model {
    return {
      boardOfDirectorsCooperating: this.boardMemberList.createMemberRows(charity.boardOfDirectorsCooperating),
      // The API expects an expiry date, even if the stored licence has none.
      licenseDateExpiry: (charity.licenseDateExpiry ?? new Date()).toISOString(),
      // The API expects a list for the permit, which only the department adds.
      permitdocument: [],
    };
  }
}

export const RegisterNewExternalCharityPageModule: Routes = [{ path: '', component: RegisterNewExternalCharityPage }];
