import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { map, Observable, of } from 'rxjs';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  CertificateToWhomItMayConcernRequestClient,
  CertificateToWhomItMayConcernRequestRequestDetail,
  CertificateToWhomItMayConcernRequestResult,
} from '../../../api/certificate-to-whom-it-may-concern-request';
import { valueOf } from '../../../forms/choice-lists.service';
import { chosen, Model } from '../../../forms/definition';
import { fullName } from '../../request-form/applicant';
import { Reason, RequestDeclaration, unanswered, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import { definition, purpose } from './certificate-to-whom-it-may-concern-request.definition';

const title = 'forms.headers.certificateToWhomItMayConcernRequest';

/** An institute or centre that holds a licence asks for a certificate: for its vehicles, a bank, an employee ... */
@Component({
  selector: 'app-certificate-to-whom-it-may-concern-request',
  imports: [RequestFormComponent, RowListComponent],
  template: `
    <app-request-form [page]="this">
      @if (forVehicles()) {
        <app-row-list [list]="vehicles" />
      }
    </app-request-form>
  `,
})
export class CertificateToWhomItMayConcernRequestPage extends RequestPage<CertificateToWhomItMayConcernRequestRequestDetail> {
  private readonly certificates = inject(CertificateToWhomItMayConcernRequestClient);
  private licence: Model = {};

  protected readonly forVehicles = computed(() => chosen(this.model()['requestType'], purpose.vehicles));
  protected readonly vehicles = new RowList(this, {
    key: 'vehicleList',
    caption: 'forms.labels.vehicle',
    cells: { vehicleType: 'forms.labels.vehicleType', vehicleNumber: 'forms.labels.vehicleNumber' },
    checked: [],
    least: 1,
    texts: {
      incomplete: 'forms.validations.fillNessacryVehicle',
      count: 'forms.validations.fillAtLeastOneVehicle',
      remove: 'forms.notifications.submit.removeVehicleMessageDetails',
    },
    isNew: (mode) => mode === 'correction',
    delete: (id) => this.certificates.deleteVehicle(id),
  });

  override readonly request: RequestDeclaration<CertificateToWhomItMayConcernRequestRequestDetail> = {
    service: 'CertificateToWhomItMayConcernRequestIslamic',
    entityName: 'qz_r_certificate_whomitconcern',
    client: this.certificates,
    titles: { new: title, ...sent(title) },
    onlyNewFiles: true,
    definitions: {
      new: () =>
        definition(
          ({ value }) => this.fill({ requestType: value }),
          () => this.vehicles.add(),
        ),
    },
  };

  /** Shows the licence of the organisation; without one it cannot use this service. */
  protected override admission(account: AccountOrContactInfo | null): Observable<Reason | undefined> {
    if (!account?.organization) return of(undefined);
    return this.certificates
      .getCertificate()
      .pipe(map((licence) => (licence ? this.takeLicence(licence) : unanswered)));
  }

  private takeLicence({ id, permitNumber, expiryDate, errorMessage }: CertificateToWhomItMayConcernRequestResult) {
    if (!permitNumber || String(errorMessage) === '0')
      return { message: 'forms.notifications.get.errorCertificationMessageDetails', leadsTo: '/dashboard' };
    this.licence = {
      licenseNumber: permitNumber,
      licenseExpirationDate: expiryDate?.toISOString(),
      certificateId: id,
    };
    this.prefillForm();
    return undefined;
  }

  protected override stateOf() {
    return { ...super.stateOf(), isCompany: !!this.auth.contact.value?.organization };
  }

  protected override prefill({ contact, emailAddress, loggedInUser, organization }: AccountOrContactInfo): Model {
    if (!organization)
      return {
        centerName: contact && fullName(contact),
        email: emailAddress,
        applicantMobileNumber: contact?.mobileNumber,
      };
    return {
      centerName: organization.name,
      email: organization.administratorEmail,
      centerMobileNumber: organization.administratorMobileNumber,
      applicantMobileNumber: loggedInUser?.mobileNumber,
      ...this.licence,
    };
  }

  protected override fromStored({ certificateId }: CertificateToWhomItMayConcernRequestRequestDetail): Model {
    return { certificateId: valueOf(certificateId) };
  }

  protected override objection(): string | undefined {
    return this.forVehicles() ? this.vehicles.objection() : undefined;
  }

  protected override shape(body: Model): Model {
    return { ...body, ...(!this.forVehicles() && { vehicleList: [] }) };
  }
}

export const CertificateToWhomItMayConcernRequestPageModule: Routes = [
  { path: '', component: CertificateToWhomItMayConcernRequestPage },
];
