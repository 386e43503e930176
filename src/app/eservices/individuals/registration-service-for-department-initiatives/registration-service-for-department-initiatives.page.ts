import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import {
  RegistrationForTheDepartmentsInitiativesClient,
  RegistrationForTheDepartmentsInitiativesRequestDetail,
} from '../../../api/registration-for-the-departments-initiatives';
import { CreateResult } from '../../../api/shared';
import { CertificationAttachmentComponent } from '../../../forms/certification-attachment.component';
import { ListSource, optionSet } from '../../../forms/choice-lists.service';
import { chosen } from '../../../forms/definition';
import { RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition, HIMSELF, STUDENT } from './registration-service-for-department-initiatives.definition';

const applicantTypes = optionSet('The applicant wishes to register');

/** A guardian registers somebody in one of the department's initiatives; the certificate is shown here later. */
@Component({
  selector: 'app-registration-service-for-department-initiatives',
  imports: [CertificationAttachmentComponent, RequestFormComponent, TranslatePipe],
  template: `
    <app-request-form [page]="this">
      <app-certification-attachment [attachment]="issued()" [title]="'forms.labels.certificate' | translate" />
    </app-request-form>
  `,
})
export class RegistrationServiceForDepartmentInitiativesPage extends RequestPage<RegistrationForTheDepartmentsInitiativesRequestDetail> {
  private readonly registrations = inject(RegistrationForTheDepartmentsInitiativesClient);

  private readonly initiatives: ListSource = () => this.registrations.getLookups();
  /** Only earlier registrations are for the applicant himself. */
  private readonly others: ListSource = (read) =>
    read(applicantTypes).pipe(map((types) => types?.filter((type) => !chosen(type, HIMSELF))));

  override readonly request: RequestDeclaration<RegistrationForTheDepartmentsInitiativesRequestDetail> = {
    service: 'NewLicensingCharities',
    entityName: 'qz_registrationforthedepartmentsinitiative',
    client: this.registrations,
    termsAndConditions: { audience: '1', group: '26', card: '61' },
    titles: { new: 'forms.headers.velmoInitiatives', preview: 'forms.headers.velmoInitiatives' },
    account: {
      fullName: 'person.fullName',
      dateOfBirth: 'person.dateOfBirth',
      nationality: 'person.nationality',
      gender: 'person.gender.value',
      emailAddress: 'person.ownEmailAddress',
    },
    definitions: {
      new: () => definition({ initiatives: this.initiatives, applicantTypes: this.others }),
      stored: () => definition({ initiatives: this.initiatives, applicantTypes }),
    },
  };

  protected override refusal(answer?: CreateResult | null) {
    const isRegistered = answer?.isSuccess && answer.errorMessage === '1';
    return isRegistered ? 'alreadyRegisteredInInitiative' : super.refusal(answer);
  }

  protected override followingQuestion() {
    return chosen(this.model()['theApplicantWishesToRegister'], STUDENT) ? 'submitAnotherStudent' : undefined;
  }
}

export const RegistrationServiceForDepartmentInitiativesPageModule: Routes = [
  { path: '', component: RegistrationServiceForDepartmentInitiativesPage },
];
