/*
 * Provides the form and configuration for requesting publications of the department. The
 * applicant's details and the date use the shared prefill options, while the user chooses the
 * type, quantity and name of the publication. The chosen type controls one extra text field. The
 * whole row is disabled in the preview, so the fields themselves do not deal with it.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import {
  RequestForDepartmentPublicationsClient,
  RequestForDepartmentPublicationsRequestDetail,
} from '../../../api/request-for-department-publications';
import { optionSet } from '../../../forms/option-lists.service';
import { formatShortDate } from '../../../forms/dates';
import {
  count,
  email,
  FormDefinition,
  hiddenUnlessSelected,
  isPreview,
  longText,
  mustContainLetter,
  phone,
  picker,
  prefilled,
  row,
  text,
} from '../../../forms/form-definition';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';

/**
 * Must equal the value of the "other" choice in the Publication Type option set. If the two
 * differ, otherPublicationType stays hidden when the user picks that choice.
 */
const OTHER_TYPE = 266990007;

/**
 * The quantity field passes its own list of validators, so a new rule for the quantity belongs in
 * that list. The notes are the only field here that is explicitly optional.
 */
const definition = (): FormDefinition => [
  row(
    [
      text('requester', 'forms.labels.applicant', prefilled),
      text('dateOfApplication', 'forms.labels.dateOfApplication', {
        ...prefilled,
        formatSubmissionTime: formatShortDate,
      }),
      phone('mobileNumber', 'forms.labels.mobileNumber', prefilled),
      email('email', 'forms.labels.email', prefilled),
      picker('publicationType', 'forms.labels.publicationType', { from: optionSet('Publication Type') }),
      text('otherPublicationType', 'forms.labels.otherPublicationType', {
        ...mustContainLetter,
        hide: hiddenUnlessSelected('publicationType', OTHER_TYPE),
      }),
      count('quantityNeeded', 'forms.labels.quantityNeeded', {
        validators: ['checkIfNumberIsPositive', 'checkIfDecimalNumber', 'numberAndDotOnlyValidation'],
      }),
      longText('publicationName', 'forms.labels.publicationName', mustContainLetter),
      longText('notes', 'forms.labels.notes', { required: false }),
    ],
    { disabled: isPreview },
  ),
];

/** Page to request printed copies of the department's publications. */
@Component({
  selector: 'app-new-request-for-department-publications',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRequestForDepartmentPublicationsPage extends RequestPage<RequestForDepartmentPublicationsRequestDetail> {
  /**
   * The mapping fills requester, mobileNumber and email, whose names must stay the same as in the
   * definition. The account paths start at different levels: the email address lies at the top,
   * the name and number below person.
   */
  override readonly config: RequestConfig<RequestForDepartmentPublicationsRequestDetail> = {
    service: 'NewRequestForDepartmentPublications',
    entityName: 'qz_requestfordepartmentpublications',
    client: inject(RequestForDepartmentPublicationsClient),
    titles: {
      new: 'forms.headers.requestForDepartmentPublications',
      preview: 'forms.headers.requestForDepartmentPublications',
    },
    accountMapping: {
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
