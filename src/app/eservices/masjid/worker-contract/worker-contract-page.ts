import { Directive } from '@angular/core';
import { filterMosquesByRegion } from '../../request-form/filter-mosques-by-region';
import { StoredRequest } from '../../request-form/request-config';
import { RequestPage } from '../../request-form/request-page';

/** A request about a contract, which binds two parties: a donor and a worker of his mosque. */
@Directive()
export abstract class WorkerContractPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  constructor() {
    super();
    filterMosquesByRegion(this, { region: 'region', mosque: 'mosque', type: 'mosqueType' });
  }

  protected override getFormState() {
    return { ...super.getFormState(), hasAddress: !!this.auth.contact.value?.contact?.address };
  }
}
