import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, of } from 'rxjs';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  RequestToIssueNewPermitHoldCharityEventClient,
  RequestToIssueNewPermitHoldCharityEventRequestDetail,
} from '../../../api/request-to-issue-new-permit-hold-charity-event';
import { UserRole } from '../../../common/auth/user-role';
import { isMade } from '../../../forms/choice-lists.service';
import { chosen, Model } from '../../../forms/definition';
import { cancelled, notApproved, RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowsComponent } from '../../request-form/rows.component';
import { applicantData, definition, sponsor } from './new-holding-a-charitable-event.definition';

type CharityEvent = RequestToIssueNewPermitHoldCharityEventRequestDetail;

const JUST_SENT = '1';
const HELD = '266990005';

/**
 * A charity asks for a permit to hold an event, and changes it. When the event has been held, the charity opens its
 * request again and adds the revenues and a financial report.
 */
@Component({
  selector: 'app-new-holding-a-charitable-event',
  imports: [RequestFormComponent, RowsComponent],
  template: `
    <app-request-form [page]="this">
      <app-rows
        caption="forms.labels.Sponsorsdata"
        [rows]="sponsors.rows"
        [cells]="sponsors.declaration.cells"
        [removable]="!state()['viewForm'] && !state()['modify']"
        (removed)="sponsors.remove($event)"
      />
    </app-request-form>
  `,
})
export class NewHoldingACharitableEventPage extends RequestPage<CharityEvent> {
  private readonly events = inject(RequestToIssueNewPermitHoldCharityEventClient);

  protected readonly sponsors = new RowList(this, {
    key: 'sponsors',
    cells: sponsor,
    checked: [],
    least: 1,
    stays: ({ viewForm, modify }) => viewForm || modify,
    texts: {
      incomplete: 'forms.validations.fillNessacrySponsersFields',
      count: 'forms.validations.fillAtLeastOneSponser',
      remove: 'forms.notifications.submit.removeSponser',
    },
    isNew: (mode) => mode === 'correction',
    delete: (id) => this.events.deletBoardOfSponsor(id),
  });

  override readonly request: RequestDeclaration<CharityEvent> = {
    service: 'NewHoldingACharitableEvent',
    entityName: 'qz_requesttoholdacharitableevent',
    books: true,
    client: this.events,
    termsAndConditions: { audience: '6', group: '17', card: '31' },
    titles: {
      new: 'forms.headers.newEvent',
      modify: 'forms.headers.modifyEventInformation',
      ...sent('forms.headers.eventInformation'),
    },
    slugs: { modify: 'modify-event' },
    account: { ...applicantData, homeNumber: 'loggedInUser.homeNumber' },
    definitions: { new: () => definition(() => this.sponsors.add()) },
    actionNeeded: { new: '1' },
    refusals: [
      { when: ({ canUpdate }) => canUpdate === false, message: 'errorLicenseExpired' },
      cancelled,
      notApproved,
    ],
    awaits: ({ revenues, documents }) => {
      const { due, reopened } = this.reports();
      // an event may have brought in nothing
      return due && (reopened || !isMade(revenues) || !documents?.['financialreport']);
    },
  };

  /** Whether a permit is changed: now, or by the returned request. */
  private readonly changesPermit = computed(
    () => this.mode() === 'modify' || (this.mode() === 'correction' && ['2', '4'].includes(this.action()!)),
  );

  /** Whether the form shows the reports. A request that was sent with some is only shown, but for them. */
  private readonly reports = computed(() => {
    const { revenues, documents, statusReason } = (this.opensStored() && this.stored()) || {};
    const begun = !!(revenues || documents?.['financialreport']);
    const reopened = begun && chosen(statusReason, JUST_SENT);
    return { reopened, due: chosen(statusReason, HELD) || (begun && !this.changesPermit()) || reopened };
  });

  /** A charity that owes the reports of three events first has to send them. */
  protected override admission(account: AccountOrContactInfo | null) {
    if (this.mode() !== 'new' || !chosen(account?.role, UserRole.Charity)) return of(undefined);
    const reason = { message: 'canCreateHoldingCharity', leadsTo: '/home' };
    return this.events.canCreateHoldCharityEvent().pipe(map((answer) => (answer?.canCreate ? undefined : reason)));
  }

  protected override stateOf() {
    const { due, reopened } = this.reports();
    return {
      ...super.stateOf(),
      ...(reopened && { viewForm: true, completion: true }),
      modify: this.changesPermit(),
      pendingReports: due,
      // an event that has been held keeps its days
      minDate: due ? this.stored()?.eventStartDate : undefined,
    };
  }

  protected override showsNumber() {
    return this.changesPermit();
  }

  protected override fromStored(): Model {
    const { New, Renew, Modify } = this.formService.actionNeeded;
    return {
      actionNeeded: this.changesPermit() ? Modify : this.action() === New ? New : Renew,
      ...(!this.reports().due && { revenues: undefined, financialreport: [] }),
    };
  }

  protected override send(body: Model) {
    return this.opensStored() ? this.events.review(this.number, body) : super.send(body);
  }

  protected override surveyed() {
    return this.changesPermit() ? 'ModifyHoldingACharitableEvent' : super.surveyed();
  }
}

export const NewHoldingACharitableEventPageModule: Routes = [{ path: '', component: NewHoldingACharitableEventPage }];
