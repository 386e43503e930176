import { Directive } from '@angular/core';
import { AccountOrContactInfo } from '../../../api/auth';
import { Model } from '../../../forms/definition';
import { fullName } from '../../request-form/applicant';
import { followRegion } from '../../request-form/follow-region';
import { StoredRequest } from '../../request-form/request-declaration';
import { RequestPage } from '../../request-form/request-page';

/** A request about a contract, which binds two parties: a donor and a worker of his mosque. */
@Directive()
export abstract class WorkerContractPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  constructor() {
    super();
    followRegion(this, { region: 'region', mosque: 'mosque', type: 'mosqueType' });
  }

  protected override prefill({ emailAddress, contact }: AccountOrContactInfo): Model {
    if (!contact) return {};
    return {
      donor: fullName(contact),
      emailOfRequester: emailAddress,
      mobileNumberOfRequester: contact.mobileNumber,
      nationalityOfRequester: contact.nationality,
      idNumber: contact.idNumber,
      passportNumber: contact.passportNumber,
      addressOfRequester: contact.address,
      postOfficeBoxOfRequester: contact.postOfficeBox,
    };
  }

  protected override stateOf() {
    return { ...super.stateOf(), hasAddress: !!this.auth.contact.value?.contact?.address };
  }
}
