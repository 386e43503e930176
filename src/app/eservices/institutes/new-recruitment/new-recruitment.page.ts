import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IslamicInstitutionsEmployeeRecruitmentsRequestDetail } from '../../../api/islamic-institutions-employee-recruitments';
import { CreateResult, UpdateResult } from '../../../api/shared';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { newDefinition, storedDefinition } from './new-recruitment.definition';
import { RecruitmentPage } from './recruitment-page';

const MODIFY_DETAILS_URL = '/services/forms/4/16/employee-recruitment/modify-employee-information/modify-details';

/**
 * Page where an Islamic institute or memorization centre registers an employee, or searches for an employee whose data
 * has changed.
 */
@Component({
  selector: 'app-new-recruitment',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRecruitmentPage extends RecruitmentPage {
  override readonly config: RequestConfig<IslamicInstitutionsEmployeeRecruitmentsRequestDetail> = {
    ...this.sharedConfig,
    service: 'NewRecruitment',
    titles: {
      new: 'forms.headers.islamicInstitutionsNewEmployeeRecruitment',
      modify: 'forms.headers.islamicInstitutionsModifyEmployeeRecruitment',
      ...submittedTitles('forms.headers.islamicInstitutionsEmployeeRecruitment'),
    },
    slugs: { modify: 'modify-employee-information' },
    definitions: { new: newDefinition, stored: storedDefinition },
    actionNeeded: { new: '1' },
    blockingErrors: [this.notDecided],
  };

  /** Shows the success message. Omits the request number after a correction, because the user already knows it. */
  protected override showSubmitSuccess(result: CreateResult | UpdateResult) {
    const isCorrection = this.mode() === 'correction';
    return super.showSubmitSuccess(isCorrection ? new UpdateResult({ ...result, requestNumber: undefined }) : result);
  }

  /** Shows a submitted request. If the user wants to modify the employee's data, opens another page instead. */
  protected override showStoredRequest(employee: IslamicInstitutionsEmployeeRecruitmentsRequestDetail) {
    if (this.mode() !== 'modify') {
      super.showStoredRequest(employee);
      return;
    }
    const { permitNumber } = this.model();
    const navigation = this.commonService.openNextPage(MODIFY_DETAILS_URL, { permitNumber });
    // If the user navigates back, this page shows the search again.
    navigation.then(() => this.showPermitSearch(permitNumber));
  }
}

export const NewRecruitmentPageModule: Routes = [{ path: '', component: NewRecruitmentPage }];
