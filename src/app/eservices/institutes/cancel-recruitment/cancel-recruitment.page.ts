import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { CancelIslamicInstitutionsEmployeeRecruitmentClient } from '../../../api/cancel-islamic-institutions-employee-recruitment';
import {
  IslamicInstitutionsEmployeeRecruitmentsClient,
  IslamicInstitutionsEmployeeRecruitmentsRequestDetail,
} from '../../../api/islamic-institutions-employee-recruitments';
import { digits, text } from '../../../forms/definition';
import { CancellationPage, cancellationForm, titled } from '../../request-form/cancellation-page';
import { cancelled, notApproved, renewed, RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import {
  dateOfBirth,
  employmentType,
  gender,
  maritalStatus,
  nationality,
} from '../new-recruitment/new-recruitment.definition';

const definition = () =>
  cancellationForm([
    text('companyName', 'forms.labels.companyName'),
    text('fullName', 'forms.labels.fullName'),
    gender({ required: false }),
    nationality(),
    dateOfBirth(),
    maritalStatus(),
    digits('mobileNumber', 'forms.labels.mobileNumber'),
    digits('landline', 'forms.labels.landlineNumber'),
    employmentType(),
  ]);

/** An institute or centre ends the services of an employee. */
@Component({
  selector: 'app-cancel-recruitment',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelRecruitmentPage extends CancellationPage<IslamicInstitutionsEmployeeRecruitmentsRequestDetail> {
  protected override readonly cancellations = inject(CancelIslamicInstitutionsEmployeeRecruitmentClient);

  override readonly searchButton = 'forms.buttons.submit.label';
  protected override readonly successTitle = 'successMessageTitle';
  protected override readonly subject = 'fullName';

  override readonly request: RequestDeclaration<IslamicInstitutionsEmployeeRecruitmentsRequestDetail> = {
    service: 'CancelRecruitment',
    entityName: 'qz_ria_assignemployees',
    client: inject(IslamicInstitutionsEmployeeRecruitmentsClient),
    titles: titled('forms.headers.islamicInstitutionsCancelEmployeeRecruitment'),
    account: { companyName: 'organization.name' },
    definitions: { new: definition },
    actionNeeded: 3,
    refusals: [notApproved, cancelled, renewed],
  };

  protected override tellsMissing() {
    return false;
  }
}

export const CancelRecruitmentPageModule: Routes = [{ path: '', component: CancelRecruitmentPage }];
