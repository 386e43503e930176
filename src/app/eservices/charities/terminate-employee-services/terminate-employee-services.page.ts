import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { RequestToIssueApprovalToCancelEmployeeClient } from '../../../api/request-to-issue-approval-to-cancel-employee';
import {
  RequestingANewAppointmentOrUpdatingDataClient,
  RequestingANewAppointmentOrUpdatingDataRequestDetail,
} from '../../../api/requesting-a-new-appointment-or-updating-data';
import { Definition, inPreview, letters, longText, Model, row } from '../../../forms/definition';
import { CancellationPage, titled } from '../../request-form/cancellation-page';
import { cancelled, RequestDeclaration } from '../../request-form/request-declaration';
import { fileFieldsOf } from '../../request-form/request-data';
import { RequestFormComponent } from '../../request-form/request-form.component';
import {
  attachments,
  employee,
  withoutResidence,
} from '../employee-recruitment-charities/employee-recruitment-charities.definition';

type Appointment = RequestingANewAppointmentOrUpdatingDataRequestDetail;

const definition = (): Definition => [
  row(employee({ age: 'forms.labels.age', telephone: 'forms.labels.phoneNumber' }), { disabled: () => true }),
  row([longText('reasonForCancellation', 'forms.labels.cancellationReason', { ...letters, disabled: inPreview })]),
];

/** A charity ends the services of an employee. */
@Component({
  selector: 'app-terminate-employee-services',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class TerminateEmployeeServicesPage extends CancellationPage<Appointment> {
  protected override readonly cancellations = inject(RequestToIssueApprovalToCancelEmployeeClient);
  protected override readonly successTitle = 'successMessageTitle';
  protected override readonly question = 'cancelConfirmationEmployeeMessageDetails';
  protected override readonly subject = 'fullName';

  override readonly request: RequestDeclaration<Appointment> = {
    service: 'TerminateEmployeeServices',
    entityName: 'qz_requestinganewappointmentorupdatingdata',
    client: inject(RequestingANewAppointmentOrUpdatingDataClient),
    titles: titled('forms.headers.terminateEmployeeServices'),
    account: { association: 'organization.name' },
    definitions: { new: definition },
    actionNeeded: 3,
    refusals: [
      { when: ({ isExpired }) => isExpired, message: 'errorPermitExpired', modes: ['cancel', 'correction'] },
      { ...cancelled, modes: ['cancel', 'correction'] },
    ],
  };

  protected override fromStored(appointment: Appointment): Model {
    return {
      permitdocument: [],
      staff: appointment.staff ?? [],
      ...withoutResidence(appointment),
      ...Object.fromEntries(fileFieldsOf(attachments()).map(({ key }) => [key, this.filesOf(appointment, key)])),
    };
  }

  /** The appointment goes along as it is shown. It keeps its documents: the termination brings none. */
  protected override bodyOf(appointment: Model): Model {
    return { ...appointment, documents: [], previousDocuments: [] };
  }

  /** A corrected termination is a new one. */
  protected override send(body: Model) {
    return this.cancellations.createOrModifyOrRenewRequest(body);
  }
}

export const TerminateEmployeeServicesPageModule: Routes = [{ path: '', component: TerminateEmployeeServicesPage }];
