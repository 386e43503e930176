import { Directive, inject } from '@angular/core';
import {
  IslamicInstitutionsEmployeeRecruitmentsClient,
  IslamicInstitutionsEmployeeRecruitmentsRequestDetail,
} from '../../../api/islamic-institutions-employee-recruitments';
import { Model } from '../../../forms/form-definition';
import { BlockingError, notApproved } from '../../request-form/request-config';
import { AccountMapping } from '../../request-form/applicant';
import { RequestPage } from '../../request-form/request-page';

type Recruitment = IslamicInstitutionsEmployeeRecruitmentsRequestDetail;

/** Base class of the pages to register an employee of an institute and to modify the employee's data. */
@Directive()
export abstract class RecruitmentPage extends RequestPage<Recruitment> {
  protected readonly sharedConfig = {
    entityName: 'qz_ria_assignemployees',
    client: inject(IslamicInstitutionsEmployeeRecruitmentsClient),
    accountMapping: { companyName: 'organization.name' } satisfies AccountMapping,
    termsAndConditions: { audience: '4', group: '16', card: '0' },
  };

  /** Error message if the department has not approved the employee yet. */
  protected readonly notDecided: BlockingError<Recruitment> = {
    appliesTo: ({ isApproved, canUpdate }) => !isApproved && !canUpdate,
    message: notApproved.message,
    redirectTo: '/dashboard',
    modes: ['modify', 'correction'],
  };

  protected override shouldShowMissingFieldsMessage() {
    return false;
  }

  /** Adds an empty row to the previous jobs if there are none, because the form always shows at least one row. */
  protected override getFormValuesFromStoredRequest({ previousExperiences }: Recruitment): Model {
    return previousExperiences?.length ? {} : { previousExperiences: [{}] };
  }

  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    return { ...requestBody, previousExperiences: requestBody['previousExperiences'].map(({ job }: Model) => job) };
  }
}
