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

  /** Shows the form. After a search for an employee whose data has changed, opens the page that modifies the data. */
  protected override showForm() {
    const hasFoundEmployee = this.mode() === 'modify' && !!this.storedRequest();
    if (!hasFoundEmployee) return super.showForm();
    const { permitNumber } = this.model();
    this.commonService.openNextPage(MODIFY_DETAILS_URL, { permitNumber });
  }
}

export const NewRecruitmentPageModule: Routes = [{ path: '', component: NewRecruitmentPage }];
