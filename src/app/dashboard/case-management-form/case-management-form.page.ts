import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { filterMosquesByRegion } from '../../eservices/request-form/filter-mosques-by-region';
import { RequestFormComponent } from '../../eservices/request-form/request-form.component';
import { FormDefinition, row, text } from '../../forms/form-definition';
import { caseFields, TicketFormPage } from './ticket-form';

const CaseManagementFormSchema = (): FormDefinition => [
  row(
    [
      text('requestorName', 'forms.labels.applicant', { disabled: true }),
      ...caseFields({
        type: 'forms.labels.requestType',
        subject: 'forms.labels.requestSubject',
        details: 'forms.labels.requestDetails',
      }),
    ],
    { disabled: ({ viewForm }) => viewForm },
  ),
];

/** Form on which signed-in users create a ticket or read a submitted one. */
@Component({
  selector: 'app-case-management-form',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CaseManagementFormPage extends TicketFormPage {
  override readonly config = this.createTicketFormConfig(CaseManagementFormSchema);

  constructor() {
    super();
    filterMosquesByRegion(this, { region: 'region', mosque: 'mosqueName' });
  }
}

export const CaseManagementFormPageModule: Routes = [{ path: '', component: CaseManagementFormPage }];
