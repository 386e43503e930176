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

/** What the pages about an employee of an institute have in common. */
@Directive()
export abstract class RecruitmentPage extends RequestPage<Recruitment> {
  protected readonly sharedConfig = {
    entityName: 'qz_ria_assignemployees',
    client: inject(IslamicInstitutionsEmployeeRecruitmentsClient),
    accountMapping: { companyName: 'organization.name' } satisfies AccountMapping,
    termsAndConditions: { audience: '4', group: '16', card: '0' },
  };

  /** The department has not decided on the employee yet. */
  protected readonly notDecided: BlockingError<Recruitment> = {
    appliesTo: ({ isApproved, canUpdate }) => !isApproved && !canUpdate,
    message: notApproved.message,
    redirectTo: '/dashboard',
    modes: ['modify', 'correction'],
  };

  protected override hasMissingFieldsMessage() {
    return false;
  }

  /** The form always has a line for the first job. */
  protected override getAdditionalValues({ previousExperiences }: Recruitment): Model {
    return previousExperiences?.length ? {} : { previousExperiences: [{}] };
  }

  protected override prepareBody(body: Model): Model {
    return { ...body, previousExperiences: body['previousExperiences'].map(({ job }: Model) => job) };
  }
}
