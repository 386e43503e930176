import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IslamicInstitutionsEmployeeRecruitmentsRequestDetail } from '../../../api/islamic-institutions-employee-recruitments';
import { alreadyCancelled, RequestConfig, RequestMode } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { newDefinition } from '../new-recruitment/new-recruitment.definition';
import { RecruitmentPage } from '../new-recruitment/recruitment-page';

/** URL of the page where the user searches for an employee. */
const EMPLOYEE_SEARCH_URL = '/services/forms/4/16/employee-recruitment/modify-employee-information';

/** Page where an Islamic institute or memorization centre modifies the data of an employee. */
@Component({
  selector: 'app-modify-recruitment-details',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class ModifyRecruitmentDetailsPage extends RecruitmentPage {
  protected override readonly defaultMode: RequestMode = 'modify';

  override readonly config: RequestConfig<IslamicInstitutionsEmployeeRecruitmentsRequestDetail> = {
    ...this.sharedConfig,
    service: 'ModifyRecruitment',
    titles: { modify: 'forms.headers.islamicInstitutionsModifyEmployeeRecruitment' },
    definitions: { new: newDefinition },
    actionNeeded: { modify: '4' },
    blockingErrors: [this.notDecided, { ...alreadyCancelled, redirectTo: EMPLOYEE_SEARCH_URL }],
  };

  /** Searches for the employee whose permit number is in the URL. */
  override async loadForm() {
    await super.loadForm();
    const { permitNumber } = this.route.snapshot.queryParams;
    const canSearch = this.phase() === 'search' && !!permitNumber;
    if (!canSearch) return;
    this.patchModel({ permitNumber });
    // Starts the search.
    await this.submit();
  }

  /** Opens the search for another employee. */
  protected override openNextForm() {
    return this.commonService.replacePage(EMPLOYEE_SEARCH_URL);
  }
}

export const ModifyRecruitmentDetailsPageModule: Routes = [{ path: '', component: ModifyRecruitmentDetailsPage }];
