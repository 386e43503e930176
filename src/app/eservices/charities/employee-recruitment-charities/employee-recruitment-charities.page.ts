import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map } from 'rxjs';
import { RequestToIssueApprovalToCancelEmployeeClient } from '../../../api/request-to-issue-approval-to-cancel-employee';
import {
  RequestingANewAppointmentOrUpdatingDataClient,
  RequestingANewAppointmentOrUpdatingDataRequestDetail,
} from '../../../api/requesting-a-new-appointment-or-updating-data';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import { alreadyCancelled, notApproved, RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import {
  definition,
  getClearedEmployeeValues,
  jobColumns,
  RESIDENCE,
} from './employee-recruitment-charities.definition';

type EmployeeRecord = RequestingANewAppointmentOrUpdatingDataRequestDetail;

const AWAITS_RESIDENCE = 266990007;
const title = 'forms.headers.employeeRecruitmentCharities';

/** Page where a charity registers an employee or modifies the employee's data. */
@Component({
  selector: 'app-employee-recruitment-charities',
  imports: [RequestFormComponent, RowListComponent],
  template: `<app-request-form [page]="this"><app-row-list [list]="staff" /></app-request-form>`,
})
export class EmployeeRecruitmentCharitiesPage extends RequestPage<EmployeeRecord> {
  private readonly appointmentClient = inject(RequestingANewAppointmentOrUpdatingDataClient);
  private readonly terminationClient = inject(RequestToIssueApprovalToCancelEmployeeClient);

  protected readonly staff = new RowList(this, {
    key: 'staff',
    titleKey: 'forms.labels.staff',
    columns: jobColumns,
    validatedFields: ['totalSalary'],
    minRows: 1,
    maxRows: 1,
    messages: {
      incomplete: 'forms.validations.fillNessacryEmployees',
      invalid: 'forms.validations.fillNessacryEmployees',
      full: 'forms.validations.addOnlyOneStaff',
      count: 'forms.validations.fillAtLeastOneStaff',
      remove: 'forms.notifications.submit.removeStaff',
    },
    marksAllAddedRowsAsNew: true,
    deleteStoredRow: (id) => this.appointmentClient.deletBoardOfStaff(id),
  });

  override readonly config: RequestConfig<EmployeeRecord> = {
    service: 'EmployeeRecruitmentCharities',
    entityName: 'qz_requestinganewappointmentorupdatingdata',
    client: this.appointmentClient,
    titles: {
      new: 'forms.headers.newEmployeeRecruitment',
      renew: title,
      modify: `${title}ModifyEmployeeInformation`,
      ...submittedTitles(title),
    },
    slugs: { renew: 'employee-recruitment-charities', modify: 'modify-employee-information' },
    accountMapping: { association: 'organization.name', date: 'today' },
    definitions: { new: () => definition(this.staff) },
    actionNeeded: { new: '1', renew: '2', modify: '4', correction: '2', completion: '2' },
    blockingErrors: [
      { appliesTo: ({ isExpired }) => isExpired, message: 'errorPermitExpired' },
      { ...alreadyCancelled, modes: ['modify'] },
      notApproved,
    ],
    needsCompletion: needsResidenceData,
  };

  /** Whether the request modifies the data of an employee. Also true if the user corrects such a request. */
  private readonly isModification = computed(
    () =>
      this.mode() === 'modify' ||
      (this.mode() === 'correction' && this.requestedAction() === this.formService.actionNeeded.Modify),
  );

  /** Emits an error if the user cannot modify the employee's data, because a termination of the employee is pending. */
  protected override checkIfChangeIsAllowed({ id: employeeId }: EmployeeRecord) {
    const terminationPending = { message: 'cantModifyPendingCancelRequest' };
    const pendingTermination = this.terminationClient.getIsCancelApproved(employeeId!);
    return pendingTermination.pipe(map((result) => (result?.isFound ? terminationPending : undefined)));
  }

  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), modify: this.isModification() };
  }

  /** Submits the correction of a modification as a modification again. */
  protected override getActionCode() {
    return this.isModification() ? this.formService.actionNeeded.Modify : super.getActionCode();
  }

  /** Returns the form values that replace the stored data of the employee. */
  protected override getFormValuesFromStoredRequest(employee: EmployeeRecord): Model {
    const formValues = getClearedEmployeeValues(employee);
    // In a completion, the user adds the data of the employee's new residence visa.
    if (this.mode() === 'completion') formValues['typeOfVisa'] = String(RESIDENCE);
    return formValues;
  }

  override hasCancelButton() {
    return super.hasCancelButton() && this.mode() !== 'completion';
  }

  protected override getSurveyedService() {
    return this.isModification() ? 'ModifyEmployeeRecruitmentCharities' : super.getSurveyedService();
  }
}

/** Whether the user still has to add the employee's residence data to the submitted request. */
function needsResidenceData({ statusReason }: EmployeeRecord): boolean {
  return isOptionSelected(statusReason, AWAITS_RESIDENCE);
}

export const EmployeeRecruitmentCharitiesPageModule: Routes = [
  { path: '', component: EmployeeRecruitmentCharitiesPage },
];
