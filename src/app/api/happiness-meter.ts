import { Injectable } from '@angular/core';
import { client, code, id, post, record, text } from './core';
import { CreateResult } from './shared';

export class HappinessMeterEntry extends record({
  id: id(),
  serviceCode: code(),
  serviceDescription: text(),
  transactionId: text(),
}) {}

/** API client for the customer survey. The `requestNumber` of the result is the transaction ID of the survey. */
@Injectable({ providedIn: 'root' })
export class HappinessMeterClient extends client({
  createOrModifyOrRenewRequest: post('/happinessmeter', CreateResult, { body: HappinessMeterEntry }),
}) {}
