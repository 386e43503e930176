import { Directive } from '@angular/core';
import { filterMosquesByRegion, showMosqueType } from '../../request-form/filter-mosques-by-region';
import { StoredRequest } from '../../request-form/request-config';
import { RequestPage } from '../../request-form/request-page';

/** Base class of the pages for a contract between a donor and a mosque worker. */
@Directive()
export abstract class WorkerContractPage<Stored extends StoredRequest> extends RequestPage<Stored> {
  constructor() {
    super();
    filterMosquesByRegion(this, { region: 'region', mosque: 'mosque' });
    showMosqueType(this, 'mosque', 'mosqueType');
  }
}
