import { Component, effect, untracked } from '@angular/core';
import { Routes } from '@angular/router';
import { followRegion } from '../../eservices/request-form/follow-region';
import { RequestFormComponent } from '../../eservices/request-form/request-form.component';
import { Definition, row, text } from '../../forms/definition';
import { caseFields, ContactRequestPage } from './contact-request';

const CaseManagementFormSchema = (): Definition => [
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
  override readonly request = this.declare(CaseManagementFormSchema);

  constructor() {
    super();
    followRegion(this, { region: 'region', mosque: 'mosqueName' });
    // what has been written shows well without them
    effect(() => {
      const lacksTypes = this.phase() === 'form' && !this.isLocked() && !this.choicesOf('caseType');
      if (lacksTypes) untracked(() => this.dialogs.error());
    });
  }
}

export const CaseManagementFormPageModule: Routes = [{ path: '', component: CaseManagementFormPage }];
