import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IslamicInstitutionsEmployeeRecruitmentsRequestDetail } from '../../../api/islamic-institutions-employee-recruitments';
import { CreateResult, UpdateResult } from '../../../api/shared';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { newDefinition, storedDefinition } from './new-recruitment.definition';
import { RecruitmentPage } from './recruitment-page';

const DETAILS = '/services/forms/4/16/employee-recruitment/modify-employee-information/modify-details';

/** An institute or centre employs somebody, or looks for the employee whose details have changed. */
@Component({
  selector: 'app-new-recruitment',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRecruitmentPage extends RecruitmentPage {
  override readonly request: RequestDeclaration<IslamicInstitutionsEmployeeRecruitmentsRequestDetail> = {
    ...this.recruitment,
    service: 'NewRecruitment',
    titles: {
      new: 'forms.headers.islamicInstitutionsNewEmployeeRecruitment',
      modify: 'forms.headers.islamicInstitutionsModifyEmployeeRecruitment',
      ...sent('forms.headers.islamicInstitutionsEmployeeRecruitment'),
    },
    slugs: { modify: 'modify-employee-information' },
    definitions: { new: newDefinition, stored: storedDefinition },
    actionNeeded: { new: '1' },
    refusals: [this.undecided],
  };

  /** An accepted correction keeps its number, which is not told again. */
  protected override finish(answer: CreateResult | UpdateResult) {
    return super.finish(
      this.mode() === 'correction' ? new UpdateResult({ ...answer, requestNumber: undefined }) : answer,
    );
  }

  /** The details of an employee are changed on a page of their own. */
  protected override open(employee: IslamicInstitutionsEmployeeRecruitmentsRequestDetail) {
    if (this.mode() !== 'modify') return super.open(employee);
    const { permitNumber } = this.model();
    // whoever comes back finds it
    this.commonService.openNextPage(DETAILS, { permitNumber }).then(() => this.drawSearch(permitNumber));
  }
}

export const NewRecruitmentPageModule: Routes = [{ path: '', component: NewRecruitmentPage }];
