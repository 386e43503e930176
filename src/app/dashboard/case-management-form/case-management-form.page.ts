import { Component, effect, untracked } from '@angular/core';
import { Routes } from '@angular/router';
import { filterMosquesByRegion } from '../../eservices/request-form/filter-mosques-by-region';
import { RequestFormComponent } from '../../eservices/request-form/request-form.component';
import { FormDefinition, row, text } from '../../forms/form-definition';
import { caseFields, ContactRequestPage } from './contact-request';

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

/** A signed-in person writes to the department, or reads again what he wrote. */
@Component({
  selector: 'app-case-management-form',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CaseManagementFormPage extends ContactRequestPage {
  override readonly config = this.createConfig(CaseManagementFormSchema);

  constructor() {
    super();
    filterMosquesByRegion(this, { region: 'region', mosque: 'mosqueName' });
    // what has been written shows well without them
    effect(() => {
      const hasNoTypes = this.phase() === 'form' && !this.isReadOnly() && !this.getOptions('caseType');
      if (hasNoTypes) untracked(() => this.dialogs.showError());
    });
  }
}

export const CaseManagementFormPageModule: Routes = [{ path: '', component: CaseManagementFormPage }];
