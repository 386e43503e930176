import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { RequestToIssueApprovalToCancelEmployeeClient } from '../../../api/request-to-issue-approval-to-cancel-employee';
import {
  RequestingANewAppointmentOrUpdatingDataClient,
  RequestingANewAppointmentOrUpdatingDataRequestDetail,
} from '../../../api/requesting-a-new-appointment-or-updating-data';
import { FormDefinition, isPreview, longText, Model, mustContainLetter, row } from '../../../forms/form-definition';
import { CancellationPage, cancellationTitles } from '../../request-form/cancellation-page';
import { alreadyCancelled, RequestConfig } from '../../request-form/request-config';
import { getFileFields } from '../../request-form/request-data';
import { RequestFormComponent } from '../../request-form/request-form.component';
import {
  attachmentFields,
  employeeFields,
  getClearedEmployeeValues,
} from '../employee-recruitment-charities/employee-recruitment-charities.definition';

type EmployeeRecord = RequestingANewAppointmentOrUpdatingDataRequestDetail;

const definition = (): FormDefinition => [
  row(employeeFields({ age: 'forms.labels.age', telephone: 'forms.labels.phoneNumber' }), { disabled: () => true }),
  row([
    longText('reasonForCancellation', 'forms.labels.cancellationReason', { ...mustContainLetter, disabled: isPreview }),
  ]),
];

/** Page where a charity terminates the services of an employee. */
@Component({
  selector: 'app-terminate-employee-services',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class TerminateEmployeeServicesPage extends CancellationPage<EmployeeRecord> {
  protected override readonly cancellationClient = inject(RequestToIssueApprovalToCancelEmployeeClient);
  protected override readonly successTitle = 'successMessageTitle';
  protected override readonly confirmMessage = 'cancelConfirmationEmployeeMessageDetails';
  protected override readonly subjectField = 'fullName';

  override readonly config: RequestConfig<EmployeeRecord> = {
    service: 'TerminateEmployeeServices',
    entityName: 'qz_requestinganewappointmentorupdatingdata',
    client: inject(RequestingANewAppointmentOrUpdatingDataClient),
    titles: cancellationTitles('forms.headers.terminateEmployeeServices'),
    accountMapping: { association: 'organization.name' },
    definitions: { new: definition },
    actionNeeded: 3,
    blockingErrors: [
      { appliesTo: ({ isExpired }) => isExpired, message: 'errorPermitExpired', modes: ['cancel', 'correction'] },
      { ...alreadyCancelled, modes: ['cancel', 'correction'] },
    ],
  };

  /**
   * Returns the data of the employee as form values. The form does not show the employee's files and jobs (`staff`), but
   * the request body contains them.
   */
  protected override getFormValuesFromStoredRequest(employee: EmployeeRecord): Model {
    const fileKeys = getFileFields(attachmentFields()).map(({ key }) => key);
    const files = fileKeys.map((key) => [key, this.getStoredFiles(employee, key)]);
    return { ...getClearedEmployeeValues(employee), staff: employee.staff ?? [], ...Object.fromEntries(files) };
  }

  /** Creates the request body from all data of the employee. The user cannot attach documents to a termination. */
  protected override createRequestBody(employee: Model): Model {
    return { ...employee, documents: [], previousDocuments: [] };
  }

  /** Submits every termination as a new request, also a corrected termination. */
  protected override submitRequestBody(requestBody: Model) {
    return this.cancellationClient.createOrModifyOrRenewRequest(requestBody);
  }
}

export const TerminateEmployeeServicesPageModule: Routes = [{ path: '', component: TerminateEmployeeServicesPage }];
