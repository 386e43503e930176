import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IslamicInstitutionsEmployeeRecruitmentsRequestDetail } from '../../../api/islamic-institutions-employee-recruitments';
import { CreateResult, UpdateResult } from '../../../api/shared';
import { cancelled, Mode, RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { newDefinition } from '../new-recruitment/new-recruitment.definition';
import { RecruitmentPage } from '../new-recruitment/recruitment-page';

/** Where the employee is looked for. */
const SEARCH = '/services/forms/4/16/employee-recruitment/modify-employee-information';

/** An institute or centre changes the details of an employee. */
@Component({
  selector: 'app-modify-recruitment-details',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class ModifyRecruitmentDetailsPage extends RecruitmentPage {
  protected override readonly firstMode: Mode = 'modify';

  override readonly request: RequestDeclaration<IslamicInstitutionsEmployeeRecruitmentsRequestDetail> = {
    ...this.recruitment,
    service: 'ModifyRecruitment',
    titles: { modify: 'forms.headers.islamicInstitutionsModifyEmployeeRecruitment' },
    definitions: { new: newDefinition },
    actionNeeded: { modify: '4' },
    refusals: [this.undecided, { ...cancelled, leadsTo: SEARCH }],
  };

  /** The permit of the employee whom the address names, until he has been modified. */
  private permitNumber?: string = this.route.snapshot.queryParams['permitNumber'];

  protected override async load() {
    await super.load();
    if (this.phase() !== 'search' || this.model()['permitNumber']) return;
    this.fill({ permitNumber: this.permitNumber });
    await this.submit();
  }

  protected override finish(answer: CreateResult | UpdateResult) {
    this.permitNumber = undefined;
    return super.finish(answer);
  }
}

export const ModifyRecruitmentDetailsPageModule: Routes = [{ path: '', component: ModifyRecruitmentDetailsPage }];
