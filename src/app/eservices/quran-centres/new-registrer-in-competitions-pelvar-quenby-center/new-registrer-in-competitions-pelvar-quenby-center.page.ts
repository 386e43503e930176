import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RegisterInCompetitionsPelvarQuenbyClient,
  RegisterInCompetitionsPelvarQuenbyRequestDetail,
} from '../../../api/register-in-competitions-pelvar-quenby';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-registrer-in-competitions-pelvar-quenby-center.definition';

const title = 'forms.headers.registerInCompetitions(Pelvar/Quenby)';

/** Page to register for a competition of the Pelvar and Quenby cultural centre. */
@Component({
  selector: 'app-new-registrer-in-competitions-pelvar-quenby-center',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegistrerInCompetitionsPelvarQuenbyCenterPage extends RequestPage<RegisterInCompetitionsPelvarQuenbyRequestDetail> {
  override readonly config: RequestConfig<RegisterInCompetitionsPelvarQuenbyRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_competitions_pelvar',
    client: inject(RegisterInCompetitionsPelvarQuenbyClient),
    titles: { new: `${title}New`, ...submittedTitles(`${title}Modify`) },
    accountMapping: {
      email: 'contact.emailAddress',
      requester: 'contact.fullName',
      mobileNumber: 'contact.mobileNumber',
      nationality: 'contact.nationality',
      dateOfBirth: 'contact.dateOfBirth',
      age: 'contact.age',
    },
    definitions: { new: definition },
  };
}

export const NewRegistrerInCompetitionsPelvarQuenbyCenterPageModule: Routes = [
  { path: '', component: NewRegistrerInCompetitionsPelvarQuenbyCenterPage },
];
