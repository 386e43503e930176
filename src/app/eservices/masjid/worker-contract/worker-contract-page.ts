import { Directive } from '@angular/core';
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

  protected override stateOf() {
    return { ...super.stateOf(), hasAddress: !!this.auth.contact.value?.contact?.address };
  }
}
