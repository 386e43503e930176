import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { of } from 'rxjs';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  RegisterInQuranMemorizationTolvaneCentersClient,
  RegisterInQuranMemorizationTolvaneCentersRequestDetail,
} from '../../../api/register-in-quran-memorization-tolvane-centers';
import { Model } from '../../../forms/form-definition';
import { getAge, getBirthValues } from '../../request-form/applicant';
import { filterMosquesByRegion } from '../../request-form/filter-mosques-by-region';
import { RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-register-in-quaran-memorization-tolvane-centers.definition';

const title = 'forms.headers.registerInQuaranMemorization(TolvaneCenters)';
const underAge = { message: 'forms.notifications.submit.underAgeError', redirectTo: '/home' };
const MINIMUM_AGE = 18;

/** Page where an adult registers for a Quran memorization workshop, or registers their child. */
@Component({
  selector: 'app-new-register-in-quaran-memorization-tolvane-centers',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegisterInQuaranMemorizationTolvaneCentersPage extends RequestPage<RegisterInQuranMemorizationTolvaneCentersRequestDetail> {
  override readonly config: RequestConfig<RegisterInQuranMemorizationTolvaneCentersRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_registertolvaneworkshops',
    client: inject(RegisterInQuranMemorizationTolvaneCentersClient),
    termsAndConditions: { audience: '1', group: '10', card: '9' },
    hasDisclaimer: true,
    titles: { new: `${title}New`, ...submittedTitles(`${title}Modify`) },
    accountMapping: {
      parentEmail: 'emailAddress',
      mobileNumber: 'contact.mobileNumber',
      parentMobileNumber: 'contact.mobileNumber',
      fullName: 'contact.fullName',
      nationality: 'contact.nationality',
      gender: 'contact.gender.value',
      dateOfBirth: 'contact.dateOfBirth',
      age: 'contact.age',
    },
    definitions: {
      new: () =>
        definition(
          { onChange: ({ value }) => this.onBirthDateChange(value as string) },
          { onChange: ({ value }) => this.onTermsChange(!!value) },
        ),
    },
  };

  constructor() {
    super();
    filterMosquesByRegion(this, {
      region: 'address',
      mosque: 'mosque',
      operation: 'getMosquesByRegionIdandIncludeQuranMemoizations',
    });
  }

  protected override checkEligibility(account: AccountOrContactInfo | null) {
    const dateOfBirth = account?.contact?.dateOfBirth;
    const isMinor = dateOfBirth && getAge(dateOfBirth, this.commonService) < MINIMUM_AGE;
    return of(isMinor ? underAge : undefined);
  }

  /** Opens the terms and conditions in a modal when the user selects the checkbox. */
  private onTermsChange(isChecked: boolean) {
    const hasTerms = this.termsAndConditions.texts().length > 0;
    if (isChecked && hasTerms) this.termsAndConditions.openTermsModal();
  }

  /**
   * Updates the age in the form when the user enters a date of birth. If they are too young, shows an error and clears the
   * date, so that they can correct it.
   */
  private onBirthDateChange(selectedDate: string) {
    const age = getAge(selectedDate, this.commonService);
    const isMinor = age < MINIMUM_AGE;
    this.patchModel(isMinor ? { dateOfBirth: undefined, age: undefined } : { age });
    if (isMinor) this.dialogs.showError(underAge.message);
  }

  protected override getFormValuesFromStoredRequest({
    dateofBirth,
  }: RegisterInQuranMemorizationTolvaneCentersRequestDetail) {
    return getBirthValues({ dateOfBirth: dateofBirth }, this.commonService);
  }

  /** In a correction, the API expects the date of birth in the property `dateofBirth`. */
  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    return this.isSubmittedRequest() ? { ...requestBody, dateofBirth: requestBody['dateOfBirth'] } : requestBody;
  }
}

export const NewRegisterInQuaranMemorizationTolvaneCentersPageModule: Routes = [
  { path: '', component: NewRegisterInQuaranMemorizationTolvaneCentersPage },
];
