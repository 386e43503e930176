import { Directive, inject } from '@angular/core';
import {
  IslamicInstitutionsEmployeeRecruitmentsClient,
  IslamicInstitutionsEmployeeRecruitmentsRequestDetail,
} from '../../../api/islamic-institutions-employee-recruitments';
import { Model } from '../../../forms/definition';
import { notApproved, Refusal } from '../../request-form/request-declaration';
import { FilledIn } from '../../request-form/applicant';
import { RequestPage } from '../../request-form/request-page';

type Recruitment = IslamicInstitutionsEmployeeRecruitmentsRequestDetail;

/** What the pages about an employee of an institute have in common. */
@Directive()
export abstract class RecruitmentPage extends RequestPage<Recruitment> {
  protected readonly recruitment = {
    entityName: 'qz_ria_assignemployees',
    client: inject(IslamicInstitutionsEmployeeRecruitmentsClient),
    account: { companyName: 'organization.name' } satisfies FilledIn,
    termsAndConditions: { audience: '4', group: '16', card: '0' },
  };

  /** The department has not decided on the employee yet. */
  protected readonly undecided: Refusal<Recruitment> = {
    when: ({ isApproved, canUpdate }) => !isApproved && !canUpdate,
    message: notApproved.message,
    leadsTo: '/dashboard',
    modes: ['modify', 'correction'],
  };

  protected override tellsMissing() {
    return false;
  }

  /** The form always has a line for the first job. */
  protected override fromStored({ previousExperiences }: Recruitment): Model {
    return previousExperiences?.length ? {} : { previousExperiences: [{}] };
  }

  protected override shape(body: Model): Model {
    return { ...body, previousExperiences: body['previousExperiences'].map(({ job }: Model) => job) };
  }
}
