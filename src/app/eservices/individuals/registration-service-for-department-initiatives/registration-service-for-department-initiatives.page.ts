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
import { optionSet, OptionSource } from '../../../forms/option-lists.service';
import { isOptionSelected } from '../../../forms/form-definition';
import { RequestConfig } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { APPLICANT, definition, STUDENT } from './registration-service-for-department-initiatives.definition';

const applicantTypes = optionSet('The applicant wishes to register');

/** Page where a user registers a student for an initiative of the department. */
@Component({
  selector: 'app-registration-service-for-department-initiatives',
  imports: [CertificationAttachmentComponent, RequestFormComponent, TranslatePipe],
  template: `
    <app-request-form [page]="this">
      <app-certification-attachment [attachment]="issuedDocuments()" [title]="'forms.labels.certificate' | translate" />
    </app-request-form>
  `,
})
export class RegistrationServiceForDepartmentInitiativesPage extends RequestPage<RegistrationForTheDepartmentsInitiativesRequestDetail> {
  private readonly registrationClient = inject(RegistrationForTheDepartmentsInitiativesClient);

  private readonly initiatives: OptionSource = () => this.registrationClient.getLookups();
  /** Loads the types of applicants without the option "applicant", because new requests can only register a student. */
  private readonly newApplicantTypes: OptionSource = (loadOptions) =>
    loadOptions(applicantTypes).pipe(map((types) => types?.filter((type) => !isOptionSelected(type, APPLICANT))));

  override readonly config: RequestConfig<RegistrationForTheDepartmentsInitiativesRequestDetail> = {
    service: 'NewLicensingCharities',
    entityName: 'qz_registrationforthedepartmentsinitiative',
    client: this.registrationClient,
    termsAndConditions: { audience: '1', group: '26', card: '61' },
    titles: { new: 'forms.headers.velmoInitiatives', preview: 'forms.headers.velmoInitiatives' },
    accountMapping: {
      fullName: 'person.fullName',
      dateOfBirth: 'person.dateOfBirth',
      nationality: 'person.nationality',
      gender: 'person.gender.value',
      emailAddress: 'person.ownEmailAddress',
    },
    definitions: {
      new: () => definition({ initiatives: this.initiatives, applicantTypes: this.newApplicantTypes }),
      stored: () => definition({ initiatives: this.initiatives, applicantTypes }),
    },
  };

  protected override getRejectionErrorKey(result?: CreateResult | null) {
    const isRegistered = result?.isSuccess && result.errorMessage === '1';
    return isRegistered ? 'alreadyRegisteredInInitiative' : super.getRejectionErrorKey(result);
  }

  /** Asks whether the user wants to register another child, if they have registered a student. */
  protected override getQuestionAfterSurvey() {
    const isStudent = isOptionSelected(this.model()['theApplicantWishesToRegister'], STUDENT);
    return isStudent ? this.translate.instant('forms.notifications.submit.submitAnotherStudent') : undefined;
  }
}

export const RegistrationServiceForDepartmentInitiativesPageModule: Routes = [
  { path: '', component: RegistrationServiceForDepartmentInitiativesPage },
];
