import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { catchError, map, Observable, of, throwError } from 'rxjs';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  CertificateToWhomItMayConcernRequestClient,
  CertificateToWhomItMayConcernRequestRequestDetail,
  CertificateToWhomItMayConcernRequestResult,
} from '../../../api/certificate-to-whom-it-may-concern-request';
import { getOptionValue } from '../../../forms/option-lists.service';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import { getFullName } from '../../request-form/applicant';
import { RequestConfig, RequestError, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import { definition, purpose } from './certificate-to-whom-it-may-concern-request.definition';

const title = 'forms.headers.certificateToWhomItMayConcernRequest';
const licenceMissing: RequestError = {
  message: 'forms.notifications.get.errorCertificationMessageDetails',
  redirectTo: '/dashboard',
};

const isLicenceValid = ({ permitNumber, errorMessage }: CertificateToWhomItMayConcernRequestResult) =>
  !!permitNumber && String(errorMessage) !== '0';

const getLicenceValues = ({ id, permitNumber, expiryDate }: CertificateToWhomItMayConcernRequestResult): Model => ({
  certificateId: id,
  licenseNumber: permitNumber,
  licenseExpirationDate: expiryDate?.toISOString(),
});

/** Page where a licensed institute requests a certificate, for example for its vehicles, its bank or an employee. */
@Component({
  selector: 'app-certificate-to-whom-it-may-concern-request',
  imports: [RequestFormComponent, RowListComponent],
  template: `
    <app-request-form [page]="this">
      @if (isForVehicles()) {
        <app-row-list [list]="vehicles" />
      }
    </app-request-form>
  `,
})
export class CertificateToWhomItMayConcernRequestPage extends RequestPage<CertificateToWhomItMayConcernRequestRequestDetail> {
  private readonly certificateClient = inject(CertificateToWhomItMayConcernRequestClient);
  /** Form values from the licence of the organisation. Empty if a person requests the certificate. */
  private licenceValues: Model = {};

  protected readonly isForVehicles = computed(() => isOptionSelected(this.model()['requestType'], purpose.vehicles));
  protected readonly vehicles = new RowList(this, {
    key: 'vehicleList',
    titleKey: 'forms.labels.vehicle',
    columns: { vehicleType: 'forms.labels.vehicleType', vehicleNumber: 'forms.labels.vehicleNumber' },
    validatedFields: [],
    minRows: 1,
    messages: {
      incomplete: 'forms.validations.fillNessacryVehicle',
      count: 'forms.validations.fillAtLeastOneVehicle',
      remove: 'forms.notifications.submit.removeVehicleMessageDetails',
    },
    deleteStoredRow: (id) => this.certificateClient.deleteVehicle(id),
  });

  override readonly config: RequestConfig<CertificateToWhomItMayConcernRequestRequestDetail> = {
    service: 'CertificateToWhomItMayConcernRequestIslamic',
    entityName: 'qz_r_certificate_whomitconcern',
    client: this.certificateClient,
    titles: { new: title, ...submittedTitles(title) },
    omitsPreviousDocuments: true,
    lacksIsFound: true,
    definitions: {
      new: () => definition(({ value }) => this.patchModel({ requestType: value }), this.vehicles),
    },
  };

  /**
   * Loads the licence of an organisation and keeps its data for the form. Emits an error if the licence is missing or
   * invalid. Persons can request the certificate without a licence.
   */
  protected override checkEligibility(account: AccountOrContactInfo | null): Observable<RequestError | undefined> {
    const needsLicence = !!account?.organization;
    if (!needsLicence) return of(undefined);
    // Despite its name, this API call returns the licence, not the requested certificate.
    return this.certificateClient.getCertificate().pipe(
      map((licence) => {
        const isResponseEmpty = !licence;
        if (isResponseEmpty) throw new Error('The licence of the institute has not loaded.');
        // For an organisation without a licence, the API returns a record without a permit number.
        if (!isLicenceValid(licence)) return licenceMissing;
        this.licenceValues = getLicenceValues(licence);
        return undefined;
      }),
      // The user can read a submitted request without the data of the licence, but a correction must contain this data.
      catchError((error) => (this.isReadOnly() ? of(undefined) : throwError(() => error))),
    );
  }

  /** Loads the licence for a submitted request, which the user can also read without a valid licence. */
  protected override loadRelatedData(): Observable<unknown> {
    // For a correction, the app calls `checkEligibility()` itself, and shows its error.
    return this.isReadOnly() ? this.checkEligibility(this.auth.contact.value) : of(undefined);
  }

  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), isCompany: !!this.auth.contact.value?.organization };
  }

  /**
   * Returns the account data that prefills the form. Only a person has a `contact`. For an organisation, `loggedInUser` is
   * the person who acts for it.
   */
  protected override getFormValuesFromAccount({
    contact,
    emailAddress,
    loggedInUser,
    organization,
  }: AccountOrContactInfo): Model {
    if (!organization) {
      return {
        // A person has no centre, so the field shows their own name.
        centerName: contact && getFullName(contact),
        email: emailAddress,
        applicantMobileNumber: contact?.mobileNumber,
      };
    }
    return {
      centerName: organization.name,
      email: organization.administratorEmail,
      centerMobileNumber: organization.administratorMobileNumber,
      applicantMobileNumber: loggedInUser?.mobileNumber,
      // `checkEligibility()` has loaded the licence before the form opens.
      ...this.licenceValues,
    };
  }

  /** Returns the current licence, because the institute may have renewed its licence since the first submit. */
  protected override getFormValuesFromStoredRequest({
    certificateId,
  }: CertificateToWhomItMayConcernRequestRequestDetail): Model {
    return { certificateId: getOptionValue(certificateId), ...this.licenceValues };
  }

  protected override findSubmitError() {
    return this.isForVehicles() ? super.findSubmitError() : undefined;
  }

  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    return { ...requestBody, ...(!this.isForVehicles() && { vehicleList: [] }) };
  }
}

export const CertificateToWhomItMayConcernRequestPageModule: Routes = [
  { path: '', component: CertificateToWhomItMayConcernRequestPage },
];
