import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RequestForDepartmentPublicationsClient,
  RequestForDepartmentPublicationsRequestDetail,
} from '../../../api/request-for-department-publications';
import { optionSet } from '../../../forms/choice-lists.service';
import { todayText } from '../../../forms/dates';
import {
  count,
  Definition,
  email,
  given,
  inPreview,
  letters,
  longText,
  phone,
  picker,
  row,
  text,
  unless,
} from '../../../forms/definition';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';

const OTHER_TYPE = 266990007;

const definition = (): Definition => [
  row(
    [
      text('requester', 'forms.labels.applicant', given),
      text('dateOfApplication', 'forms.labels.dateOfApplication', { ...given, now: todayText }),
      phone('mobileNumber', 'forms.labels.mobileNumber', given),
      email('email', 'forms.labels.email', given),
      picker('publicationType', 'forms.labels.publicationType', { from: optionSet('Publication Type') }),
      text('otherPublicationType', 'forms.labels.otherPublicationType', {
        ...letters,
        hide: unless('publicationType', OTHER_TYPE),
      }),
      count('quantityNeeded', 'forms.labels.quantityNeeded', {
        validators: ['checkIfNumberIsPositive', 'checkIfDecimalNumber'],
      }),
      longText('publicationName', 'forms.labels.publicationName', letters),
      longText('notes', 'forms.labels.notes', { required: false }),
    ],
    { disabled: inPreview },
  ),
];

/** Copies of something that the department has published. */
@Component({
  selector: 'app-new-request-for-department-publications',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRequestForDepartmentPublicationsPage extends RequestPage<RequestForDepartmentPublicationsRequestDetail> {
  override readonly request: RequestDeclaration<RequestForDepartmentPublicationsRequestDetail> = {
    service: 'NewRequestForDepartmentPublications',
    entityName: 'qz_requestfordepartmentpublications',
    client: inject(RequestForDepartmentPublicationsClient),
    titles: {
      new: 'forms.headers.requestForDepartmentPublications',
      preview: 'forms.headers.requestForDepartmentPublications',
    },
    account: {
      email: 'emailAddress',
      requester: 'person.fullName',
      mobileNumber: 'person.mobileNumber',
      nationality: 'contact.nationality.value',
    },
    definitions: { new: definition },
  };
}

export const NewRequestForDepartmentPublicationsPageModule: Routes = [
  { path: '', component: NewRequestForDepartmentPublicationsPage },
];
