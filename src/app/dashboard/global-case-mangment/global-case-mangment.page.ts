import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { filterMosquesByRegion } from '../../eservices/request-form/filter-mosques-by-region';
import { RequestFormComponent } from '../../eservices/request-form/request-form.component';
import { email, FormDefinition, mobile, row, text } from '../../forms/form-definition';
import { caseFields, TicketFormPage } from '../case-management-form/ticket-form';

const GlobalCaseMangmentSchema = (): FormDefinition => [
  row([
    text('requestorName', 'forms.labels.requestorName', { autocomplete: 'name' }),
    mobile('mobileNumber', 'forms.labels.telNo', { autocomplete: 'tel' }),
    email('email', 'forms.labels.email', { autocomplete: 'email' }),
    ...caseFields({
      type: 'forms.labels.caseType',
      subject: 'forms.labels.caseSubject',
      details: 'forms.labels.caseDetails',
    }),
  ]),
];

/** Form on which visitors create a ticket. */
@Component({
  selector: 'app-global-case-mangment',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class GlobalCaseMangmentPage extends TicketFormPage {
  override readonly config = this.createTicketFormConfig(GlobalCaseMangmentSchema);

  constructor() {
    super();
    filterMosquesByRegion(this, { region: 'region', mosque: 'mosqueName' });
  }
}

export const GlobalCaseMangmentPageModule: Routes = [{ path: '', component: GlobalCaseMangmentPage }];
