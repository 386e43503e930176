import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  RegisterInCompetitionsPelvarQuenbyClient,
  RegisterInCompetitionsPelvarQuenbyRequestDetail,
} from '../../../api/register-in-competitions-pelvar-quenby';
import { Model } from '../../../forms/definition';
import { birthOf, fullName } from '../../request-form/applicant';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-registrer-in-competitions-pelvar-quenby-center.definition';

const title = 'forms.headers.registerInCompetitions(Pelvar/Quenby)';

/** A person takes part in a competition of the Pelvar and Quenby cultural centre. */
@Component({
  selector: 'app-new-registrer-in-competitions-pelvar-quenby-center',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegistrerInCompetitionsPelvarQuenbyCenterPage extends RequestPage<RegisterInCompetitionsPelvarQuenbyRequestDetail> {
  override readonly request: RequestDeclaration<RegisterInCompetitionsPelvarQuenbyRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_competitions_pelvar',
    client: inject(RegisterInCompetitionsPelvarQuenbyClient),
    titles: { new: `${title}New`, preview: `${title}Modify`, correction: `${title}Modify` },
    definitions: { new: definition },
  };

  protected override prefill({ emailAddress, contact }: AccountOrContactInfo): Model {
    if (!contact) return {};
    return {
      email: emailAddress,
      requester: fullName(contact),
      mobileNumber: contact.mobileNumber,
      nationality: contact.nationality,
      ...birthOf(contact, this.commonService),
    };
  }
}

export const NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule: Routes = [
  { path: '', component: NewRegistrerInCompetitionsPelvarQuenbyCenterPage },
];
