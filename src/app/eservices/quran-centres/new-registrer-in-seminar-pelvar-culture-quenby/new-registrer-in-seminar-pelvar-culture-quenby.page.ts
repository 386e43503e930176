import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RegisterInSeminarPelvarQuenbyClient,
  RegisterInSeminarPelvarQuenbyRequestDetail,
} from '../../../api/register-in-seminar-pelvar-quenby';
import { nationalities, optionSet } from '../../../forms/option-lists.service';
import {
  dropdown,
  email,
  FormDefinition,
  isExistingRequest,
  isPreview,
  longText,
  mustContainLetter,
  phone,
  picker,
  prefilledFromAccount,
  row,
  text,
  visibleWhenSelected,
} from '../../../forms/form-definition';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { ageField } from '../person.definition';

const OTHER_PROGRAM = 266990004;

const definition = (): FormDefinition => [
  row(
    [
      text('name', 'forms.labels.name', prefilledFromAccount),
      dropdown('nationality', 'forms.labels.nationality', {
        from: nationalities,
        search: true,
        ...prefilledFromAccount,
      }),
      phone('mobileNumber', 'forms.labels.mobileNumber', prefilledFromAccount),
      ageField(),
      email('email', 'forms.labels.email', prefilledFromAccount),
      text('educationalLevel', 'forms.labels.educationalLevel', mustContainLetter),
      text('address', 'forms.labels.address', { ...mustContainLetter, autocomplete: 'street-address' }),
      text('jobTitle', 'forms.labels.profession', mustContainLetter),
      picker('center', 'forms.labels.center', { from: optionSet('Center') }),
      picker('requestType', 'forms.labels.requestType', { from: optionSet('Request Type') }),
      picker('registrationType', 'forms.labels.registrationType', { from: optionSet('Registration Type') }),
      picker('program', 'forms.labels.program', { from: optionSet('Program') }),
      text('otherProgram', 'forms.labels.otherProgram', {
        ...mustContainLetter,
        ...visibleWhenSelected('program', OTHER_PROGRAM),
        required: (state, model) => !isExistingRequest(state, model),
      }),
      text('workshopLevel', 'forms.labels.workshopLevel'),
      text('previousMemorization', 'forms.labels.previousMemorization'),
      longText('previousWorkshopsParticipatedinIfAny', 'forms.labels.previousWorkshopsParticipatedinIfAny'),
    ],
    { disabled: isPreview },
  ),
];

const title = 'forms.headers.registerInSeminar(Pelvar/Quenby)';

/** Page to register for a course of the Pelvar and Quenby cultural centre. */
@Component({
  selector: 'app-new-registrer-in-seminar-pelvar-culture-quenby',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegistrerInSeminarPelvarCultureQuenbyPage extends RequestPage<RegisterInSeminarPelvarQuenbyRequestDetail> {
  override readonly config: RequestConfig<RegisterInSeminarPelvarQuenbyRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_seminar_pelvar',
    client: inject(RegisterInSeminarPelvarQuenbyClient),
    termsAndConditions: { audience: '1', group: '10', card: '13' },
    titles: { new: title, ...submittedTitles(`${title}Modify`) },
    accountMapping: {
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
