import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { CancelIslamicInstitutionsEmployeeRecruitmentClient } from '../../../api/cancel-islamic-institutions-employee-recruitment';
import {
  IslamicInstitutionsEmployeeRecruitmentsClient,
  IslamicInstitutionsEmployeeRecruitmentsRequestDetail,
} from '../../../api/islamic-institutions-employee-recruitments';
import { digits, text } from '../../../forms/form-definition';
import { cancellationForm, CancellationPage, cancellationTitles } from '../../request-form/cancellation-page';
import { alreadyCancelled, alreadyRenewed, notApproved, RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import {
  dateOfBirthField,
  employmentTypeField,
  genderField,
  maritalStatusField,
  nationalityField,
} from '../new-recruitment/new-recruitment.definition';

const definition = () =>
  cancellationForm([
    text('companyName', 'forms.labels.companyName'),
    text('fullName', 'forms.labels.fullName'),
    genderField({ required: false }),
    nationalityField(),
    dateOfBirthField(),
    maritalStatusField(),
    digits('mobileNumber', 'forms.labels.mobileNumber'),
    digits('landline', 'forms.labels.landlineNumber'),
    employmentTypeField(),
  ]);

/** Page where an Islamic institute or memorization centre terminates the services of an employee. */
@Component({
  selector: 'app-cancel-recruitment',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class CancelRecruitmentPage extends CancellationPage<IslamicInstitutionsEmployeeRecruitmentsRequestDetail> {
  protected override readonly cancellationClient = inject(CancelIslamicInstitutionsEmployeeRecruitmentClient);

  override readonly searchLabel = 'forms.buttons.submit.label';
  protected override readonly successTitle = 'successMessageTitle';
  protected override readonly subjectField = 'fullName';

  override readonly config: RequestConfig<IslamicInstitutionsEmployeeRecruitmentsRequestDetail> = {
    service: 'CancelRecruitment',
    entityName: 'qz_ria_assignemployees',
    client: inject(IslamicInstitutionsEmployeeRecruitmentsClient),
    titles: cancellationTitles('forms.headers.islamicInstitutionsCancelEmployeeRecruitment'),
    accountMapping: { companyName: 'organization.name' },
    definitions: { new: definition },
    actionNeeded: 3,
    blockingErrors: [notApproved, alreadyCancelled, alreadyRenewed],
  };

  protected override shouldShowMissingFieldsMessage() {
    return false;
  }
}

export const CancelRecruitmentPageModule: Routes = [{ path: '', component: CancelRecruitmentPage }];
