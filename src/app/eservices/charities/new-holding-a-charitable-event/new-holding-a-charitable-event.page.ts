import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, of } from 'rxjs';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  RequestToIssueNewPermitHoldCharityEventClient,
  RequestToIssueNewPermitHoldCharityEventRequestDetail,
} from '../../../api/request-to-issue-new-permit-hold-charity-event';
import { UserRole } from '../../../common/auth/user-role';
import { hasValue } from '../../../forms/option-lists.service';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import { alreadyCancelled, notApproved, RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowsComponent } from '../../request-form/rows.component';
import { applicantMapping, definition, sponsorColumns } from './new-holding-a-charitable-event.definition';

type CharityEvent = RequestToIssueNewPermitHoldCharityEventRequestDetail;

const SUBMITTED = '1';
const EVENT_HELD = '266990005';
const reportsMissing = { message: 'canCreateHoldingCharity', redirectTo: '/home' };

/** Whether the report fields are visible. "reopened" means that the user can edit only these fields. */
type ReportState = 'hidden' | 'visible' | 'reopened';

/**
 * Page where a charity requests or modifies the permit for a charity event. After the event, the charity adds its
 * revenues and a financial report.
 */
@Component({
  selector: 'app-new-holding-a-charitable-event',
  imports: [RequestFormComponent, RowsComponent],
  template: `
    <app-request-form [page]="this">
      <app-rows
        titleKey="forms.labels.Sponsorsdata"
        [rows]="sponsors.rows"
        [columns]="sponsors.config.columns"
        [removable]="!state()['viewForm'] && !state()['modify']"
        (removed)="sponsors.removeRowAfterConfirmation($event)"
      />
    </app-request-form>
  `,
})
export class NewHoldingACharitableEventPage extends RequestPage<CharityEvent> {
  private readonly eventClient = inject(RequestToIssueNewPermitHoldCharityEventClient);

  protected readonly sponsors = new RowList(this, {
    key: 'sponsors',
    columns: sponsorColumns,
    validatedFields: [],
    minRows: 1,
    isRowCountFixed: ({ viewForm, modify }) => viewForm || modify,
    messages: {
      incomplete: 'forms.validations.fillNessacrySponsersFields',
      count: 'forms.validations.fillAtLeastOneSponser',
      remove: 'forms.notifications.submit.removeSponser',
    },
    deleteStoredRow: (id) => this.eventClient.deletBoardOfSponsor(id),
  });

  override readonly config: RequestConfig<CharityEvent> = {
    service: 'NewHoldingACharitableEvent',
    entityName: 'qz_requesttoholdacharitableevent',
    isBooking: true,
    client: this.eventClient,
    termsAndConditions: { audience: '6', group: '17', card: '31' },
    titles: {
      new: 'forms.headers.newEvent',
      modify: 'forms.headers.modifyEventInformation',
      ...submittedTitles('forms.headers.eventInformation'),
    },
    slugs: { modify: 'modify-event' },
    accountMapping: { ...applicantMapping, homeNumber: 'loggedInUser.homeNumber' },
    definitions: { new: () => definition(this.sponsors) },
    actionNeeded: { new: '1' },
    blockingErrors: [
      { appliesTo: ({ canUpdate }) => canUpdate === false, message: 'errorLicenseExpired' },
      alreadyCancelled,
      notApproved,
    ],
    needsCompletion: (event) => this.needsReports(event),
  };

  /** Whether the request modifies a permit. Also true if the user corrects such a request. */
  private readonly isModification = computed(
    () => this.mode() === 'modify' || (this.mode() === 'correction' && ['2', '4'].includes(this.requestedAction()!)),
  );

  /** Whether the fields for the revenues and the financial report are visible. */
  private readonly reportState = computed<ReportState>(() => {
    const event = this.isSubmittedRequest() ? this.storedRequest() : undefined;
    const hasReports = !!(event?.revenues || event?.documents?.['financialreport']);
    if (hasReports && isOptionSelected(event?.statusReason, SUBMITTED)) return 'reopened';
    const isEventOver = isOptionSelected(event?.statusReason, EVENT_HELD);
    const showsReports = isEventOver || (hasReports && !this.isModification());
    return showsReports ? 'visible' : 'hidden';
  });

  /**
   * Whether the user must add the reports of a past event, or can still change them. The reports are the revenues and the
   * financial report.
   */
  private needsReports({ revenues, documents }: CharityEvent): boolean {
    const state = this.reportState();
    if (state === 'hidden') return false;
    if (state === 'reopened') return true;
    // Revenues of 0 are valid.
    const hasRevenues = hasValue(revenues);
    const hasFinancialReport = !!documents?.['financialreport'];
    return !hasRevenues || !hasFinancialReport;
  }

  /**
   * Emits an error if the charity has not submitted the reports of its last three events, because it cannot request
   * another event then.
   */
  protected override checkEligibility(account: AccountOrContactInfo | null) {
    if (this.mode() !== 'new' || !isOptionSelected(account?.role, UserRole.Charity)) return of(undefined);
    return this.eventClient
      .canCreateHoldCharityEvent()
      .pipe(map((result) => (result?.canCreate ? undefined : reportsMissing)));
  }

  /**
   * Adds data for the conditions in the form definition. They decide whether the user can see and edit the reports, which
   * are the revenues and the financial report of the event.
   */
  protected override getFormlyFormState() {
    const state = super.getFormlyFormState();
    const hasReportFields = this.reportState() !== 'hidden';
    const canEditOnlyReports = this.reportState() === 'reopened';
    return {
      ...state,
      // `viewForm` makes all fields read-only. `completion` makes the report fields editable again.
      viewForm: state['viewForm'] || canEditOnlyReports,
      completion: state['completion'] || canEditOnlyReports,
      modify: this.isModification(),
      pendingReports: hasReportFields,
      // A form with reports shows a past event, whose start date must stay valid.
      minDate: hasReportFields ? this.storedRequest()?.eventStartDate : undefined,
    };
  }

  protected override hasPermitNumberField() {
    return this.isModification();
  }

  /**
   * Returns the code of the requested action, such as "modify". Clears the stored reports if the form does not show
   * them.
   */
  protected override getFormValuesFromStoredRequest(): Model {
    const actionNeeded = this.getRequestedActionCode();
    const hasReportFields = this.reportState() !== 'hidden';
    return hasReportFields ? { actionNeeded } : { actionNeeded, revenues: undefined, financialreport: [] };
  }

  private getRequestedActionCode(): string {
    const { New, Renew, Modify } = this.formService.actionNeeded;
    if (this.isModification()) return Modify;
    return this.requestedAction() === New ? New : Renew;
  }

  protected override submitRequestBody(requestBody: Model) {
    return this.isSubmittedRequest()
      ? this.eventClient.review(this.requestNumber, requestBody)
      : super.submitRequestBody(requestBody);
  }

  protected override getSurveyedService() {
    return this.isModification() ? 'ModifyHoldingACharitableEvent' : super.getSurveyedService();
  }
}

export const NewHoldingACharitableEventPageModule: Routes = [{ path: '', component: NewHoldingACharitableEventPage }];
