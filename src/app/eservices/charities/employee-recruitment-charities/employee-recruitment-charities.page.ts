import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map } from 'rxjs';
import { RequestToIssueApprovalToCancelEmployeeClient } from '../../../api/request-to-issue-approval-to-cancel-employee';
import {
  RequestingANewAppointmentOrUpdatingDataClient,
  RequestingANewAppointmentOrUpdatingDataRequestDetail,
} from '../../../api/requesting-a-new-appointment-or-updating-data';
import { chosen, inPreview, Model } from '../../../forms/definition';
import { cancelled, notApproved, RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import { definition, post, RESIDENCE, withoutResidence } from './employee-recruitment-charities.definition';

type Appointment = RequestingANewAppointmentOrUpdatingDataRequestDetail;

const AWAITS_RESIDENCE = 266990007;
const title = 'forms.headers.employeeRecruitmentCharities';

/**
 * A charity appoints an employee, and changes what the department knows of him. When he becomes a resident, the charity
 * opens the request again and adds his residence.
 */
@Component({
  selector: 'app-employee-recruitment-charities',
  imports: [RequestFormComponent, RowListComponent],
  template: `<app-request-form [page]="this"><app-row-list [list]="staff" /></app-request-form>`,
})
export class EmployeeRecruitmentCharitiesPage extends RequestPage<Appointment> {
  private readonly appointments = inject(RequestingANewAppointmentOrUpdatingDataClient);
  private readonly terminations = inject(RequestToIssueApprovalToCancelEmployeeClient);

  protected readonly staff = new RowList(this, {
    key: 'staff',
    caption: 'forms.labels.staff',
    cells: post,
    optional: ['previousWork'],
    checked: ['totalSalary'],
    least: 1,
    most: 1,
    stays: inPreview,
    texts: {
      incomplete: 'forms.validations.fillNessacryEmployees',
      invalid: 'forms.validations.fillNessacryEmployees',
      full: 'forms.validations.addOnlyOneStaff',
      count: 'forms.validations.fillAtLeastOneStaff',
      remove: 'forms.notifications.submit.removeStaff',
    },
    delete: (id) => this.appointments.deletBoardOfStaff(id),
  });

  override readonly request: RequestDeclaration<Appointment> = {
    service: 'EmployeeRecruitmentCharities',
    entityName: 'qz_requestinganewappointmentorupdatingdata',
    client: this.appointments,
    titles: {
      new: 'forms.headers.newEmployeeRecruitment',
      renew: title,
      modify: `${title}ModifyEmployeeInformation`,
      ...sent(title),
    },
    slugs: { renew: 'employee-recruitment-charities', modify: 'modify-employee-information' },
    account: { association: 'organization.name', date: 'today' },
    definitions: { new: () => definition(() => this.staff.add()) },
    actionNeeded: { new: '1' },
    refusals: [
      { when: ({ isExpired }) => isExpired, message: 'errorPermitExpired' },
      { ...cancelled, modes: ['modify'] },
      notApproved,
    ],
    awaits: awaitsResidence,
  };

  /** Whether the data of an employee are changed: now, or by the returned request. */
  private readonly changesData = computed(
    () => this.mode() === 'modify' || (this.mode() === 'correction' && this.action() === '4'),
  );

  /** Nothing changes for an employee whose services are to end. */
  protected override check({ id }: Appointment) {
    const leadsTo = this.mode() === 'correction' ? '/dashboard' : undefined;
    const ending = { message: 'cantModifyPendingCancelRequest', leadsTo };
    return this.terminations.getIsCancelApproved(id!).pipe(map((answer) => (answer?.isFound ? ending : undefined)));
  }

  protected override stateOf() {
    return { ...super.stateOf(), modify: this.changesData() };
  }

  protected override fromStored(appointment: Appointment): Model {
    return {
      permitdocument: [],
      ...withoutResidence(appointment),
      ...(this.opensStored() && awaitsResidence(appointment) && { typeOfVisa: String(RESIDENCE) }),
      actionNeeded: this.changesData() ? '4' : '2',
    };
  }

  override canLeave() {
    return super.canLeave() && this.mode() !== 'completion';
  }

  protected override surveyed() {
    return this.changesData() ? 'ModifyEmployeeRecruitmentCharities' : super.surveyed();
  }
}

/** The employee becomes a resident: his residence is still to be told. */
function awaitsResidence({ statusReason }: Appointment): boolean {
  return chosen(statusReason, AWAITS_RESIDENCE);
}

export const EmployeeRecruitmentCharitiesPageModule: Routes = [
  { path: '', component: EmployeeRecruitmentCharitiesPage },
];
