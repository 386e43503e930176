import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { catchError, map, of } from 'rxjs';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  RequestToIssueNewPermitHoldCharityEventClient,
  RequestToIssueNewPermitHoldCharityEventRequestDetail,
} from '../../../api/request-to-issue-new-permit-hold-charity-event';
import { UserRole } from '../../../common/auth/user-role';
import { hasValue } from '../../../forms/option-lists.service';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import {
  alreadyCancelled,
  apiCallFailed,
  notApproved,
  RequestConfig,
  submittedTitles,
} from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowsComponent } from '../../request-form/rows.component';
import { applicantMapping, definition, sponsorColumns } from './new-holding-a-charitable-event.definition';

type CharityEvent = RequestToIssueNewPermitHoldCharityEventRequestDetail;

const SUBMITTED = '1';
const EVENT_HELD = '266990005';
const reportsMissing = { message: 'canCreateHoldingCharity', redirectTo: '/home' };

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
    isRowCountFixed: ({ modify }) => modify,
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
    needsCompletion: (event) => this.canEditReports(event),
  };

  /** Whether the request modifies a permit. Also true if the user corrects such a request. */
  private readonly isModification = computed(
    () => this.mode() === 'modify' || (this.mode() === 'correction' && ['2', '4'].includes(this.requestedAction()!)),
  );

  /** Whether the form shows the reports about a past event: its revenues and the financial report. */
  private readonly hasReportFields = computed(() => {
    const event = this.submittedRequest();
    const isEventOver = isOptionSelected(event?.statusReason, EVENT_HELD);
    const hasReports = !!(event?.revenues || event?.documents?.['financialreport']?.length);
    return isEventOver || hasReports;
  });

  /** Whether the department has not processed the request since the user has submitted it. */
  private readonly isUnprocessed = computed(() => isOptionSelected(this.submittedRequest()?.statusReason, SUBMITTED));

  /** Whether the user can add the reports about a past event, or change them before the department processes them. */
  private canEditReports({ revenues, documents }: CharityEvent): boolean {
    if (!this.hasReportFields()) return false;
    // Revenues of 0 are valid.
    const areReportsMissing = !hasValue(revenues) || !documents?.['financialreport'];
    return areReportsMissing || this.isUnprocessed();
  }

  /**
   * Emits an error if the charity has not submitted the reports of its last three events, because it cannot request
   * another event then. If this check fails, the form opens after an error message.
   */
  protected override checkEligibility(account: AccountOrContactInfo | null) {
    if (this.mode() !== 'new' || !isOptionSelected(account?.role, UserRole.Charity)) return of(undefined);
    return this.eventClient.canCreateHoldCharityEvent().pipe(
      catchError(() => of(null)),
      map((result) => {
        // An empty response counts as a failure, too.
        if (!result) return apiCallFailed;
        return result.canCreate ? undefined : reportsMissing;
      }),
    );
  }

  /** Returns the data for the conditions in the form definition. */
  protected override getFormlyFormState() {
    return {
      ...super.getFormlyFormState(),
      // Shows the form for a modification, also while the user corrects a submitted modification.
      modify: this.isModification(),
      // Shows the fields for the reports.
      pendingReports: this.hasReportFields(),
      // The start date of a past event must stay valid while the user adds the reports.
      minDate: this.hasReportFields() ? this.storedRequest()?.eventStartDate : undefined,
    };
  }

  protected override hasPermitNumberField() {
    return this.isModification();
  }

  /** Clears the stored reports if the form does not show them. */
  protected override getFormValuesFromStoredRequest(): Model {
    return this.hasReportFields() ? {} : { revenues: undefined, financialreport: [] };
  }

  protected override getActionCode() {
    const { New, Renew, Modify } = this.formService.actionNeeded;
    if (this.isModification()) return Modify;
    const isNewEvent = this.mode() === 'new' || this.requestedAction() === New;
    return isNewEvent ? New : Renew;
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
