import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RegisterInSeminarPelvarQuenbyClient,
  RegisterInSeminarPelvarQuenbyRequestDetail,
} from '../../../api/register-in-seminar-pelvar-quenby';
import { nationalities, optionSet } from '../../../forms/choice-lists.service';
import {
  Definition,
  email,
  fromAccount,
  inPreview,
  isStored,
  letters,
  longText,
  phone,
  picker,
  pickList,
  row,
  text,
  when,
} from '../../../forms/definition';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { age } from '../person.definition';

const OTHER_PROGRAM = 266990004;

const definition = (): Definition => [
  row(
    [
      text('name', 'forms.labels.name', fromAccount),
      pickList('nationality', 'forms.labels.nationality', { from: nationalities, ...fromAccount }),
      phone('mobileNumber', 'forms.labels.mobileNumber', fromAccount),
      age(),
      email('email', 'forms.labels.email', fromAccount),
      text('educationalLevel', 'forms.labels.educationalLevel', letters),
      text('address', 'forms.labels.address', { ...letters, autocomplete: 'street-address' }),
      text('jobTitle', 'forms.labels.profession', letters),
      picker('center', 'forms.labels.center', { from: optionSet('Center') }),
      picker('requestType', 'forms.labels.requestType', { from: optionSet('Request Type') }),
      picker('registrationType', 'forms.labels.registrationType', { from: optionSet('Registration Type') }),
      picker('program', 'forms.labels.program', { from: optionSet('Program') }),
      text('otherProgram', 'forms.labels.otherProgram', {
        ...letters,
        ...when('program', OTHER_PROGRAM),
        required: (state, model) => !isStored(state, model),
      }),
      text('workshopLevel', 'forms.labels.workshopLevel'),
      text('previousMemorization', 'forms.labels.previousMemorization'),
      longText('previousWorkshopsParticipatedinIfAny', 'forms.labels.previousWorkshopsParticipatedinIfAny'),
    ],
    { disabled: inPreview },
  ),
];

const title = 'forms.headers.registerInSeminar(Pelvar/Quenby)';

/** A person takes part in a course of the Pelvar and Quenby cultural centre. */
@Component({
  selector: 'app-new-registrer-in-seminar-pelvar-culture-quenby',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegistrerInSeminarPelvarCultureQuenbyPage extends RequestPage<RegisterInSeminarPelvarQuenbyRequestDetail> {
  override readonly request: RequestDeclaration<RegisterInSeminarPelvarQuenbyRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_seminar_pelvar',
    client: inject(RegisterInSeminarPelvarQuenbyClient),
    termsAndConditions: { audience: '1', group: '10', card: '13' },
    titles: { new: title, ...sent(`${title}Modify`) },
    account: {
      email: 'contact.emailAddress',
      name: 'contact.fullName',
      mobileNumber: 'contact.mobileNumber',
      nationality: 'contact.nationality',
      dateOfBirth: 'contact.dateOfBirth',
      age: 'contact.age',
    },
    definitions: { new: definition },
  };
}

export const NewRegistrerInSeminarPelvarCultureQuenbyPageModule: Routes = [
  { path: '', component: NewRegistrerInSeminarPelvarCultureQuenbyPage },
];
