import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RegisterModifyExternalCharitysClient,
  RegisterModifyExternalCharitysRequestDetail,
} from '../../../api/register-modify-external-charitys';
import { Model } from '../../../forms/definition';
import { notApproved, RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { Board } from '../external-charity/board';
import { BoardComponent } from '../external-charity/board.component';
import { definition } from './register-new-external-charity.definition';

/** A charity registers a charity abroad with which it wants to work, and changes what was registered. */
@Component({
  selector: 'app-register-new-external-charity',
  imports: [BoardComponent, RequestFormComponent],
  template: `
    <app-request-form [page]="this">
      <app-board [board]="board" [removable]="board.editable && !changesCharity()" />
    </app-request-form>
  `,
})
export class RegisterNewExternalCharityPage extends RequestPage<RegisterModifyExternalCharitysRequestDetail> {
  protected readonly board = new Board(this);

  override readonly request: RequestDeclaration<RegisterModifyExternalCharitysRequestDetail> = {
    service: 'RegisterNewExternalCharity',
    entityName: 'qz_nm_externalcooperation',
    client: inject(RegisterModifyExternalCharitysClient),
    titles: {
      new: 'forms.headers.registerNewExternalCharity',
      modify: 'forms.headers.registerNewExternalCharityModifyExternalCharityInformation',
      ...sent('forms.headers.externalCharityModifyExternalCharityInformation'),
    },
    slugs: { modify: 'modify-external-charity-infromation' },
    account: { date: 'today', applicantName: 'loggedInUser.fullName', associationName: 'organization.name' },
    definitions: {
      new: () => definition(() => this.board.add()),
    },
    actionNeeded: { new: '1', modify: '4' },
    refusals: [notApproved, { when: ({ canRenew }) => canRenew, message: 'canModifyExternalCharity' }],
  };

  /** Whether a registration is changed: now, or by the request that is open. */
  protected readonly changesCharity = computed(() => this.mode() === 'modify' || this.action() === '4');

  protected override stateOf() {
    return {
      ...super.stateOf(),
      modify: this.changesCharity(),
      disabled: this.opensStored() && this.action() !== '1',
      updateMemberData: this.board.isOpen,
    };
  }

  protected override showsNumber() {
    return this.changesCharity();
  }

  protected override fromStored(charity: RegisterModifyExternalCharitysRequestDetail): Model {
    return {
      permitdocument: [],
      licenseDateExpiry: (charity.licenseDateExpiry ?? new Date()).toISOString(),
      boardOfDirectorsCooperating: this.board.read(charity.boardOfDirectorsCooperating),
      ...(this.opensStored() && { actionNeeded: this.action() }),
    };
  }

  protected override objection(): string | undefined {
    return this.board.objection() ?? this.checkFiles() ?? this.board.filesObjection();
  }
}

export const RegisterNewExternalCharityPageModule: Routes = [{ path: '', component: RegisterNewExternalCharityPage }];
