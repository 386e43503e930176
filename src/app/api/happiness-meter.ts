import { Injectable } from '@angular/core';
import { client, code, id, post, record, text } from './core';
import { CreateResult } from './shared';

export class HappinessMeterEntry extends record({
  id: id(),
  serviceCode: code(),
  serviceDescription: text(),
  transactionId: text(),
}) {}

/** Registers a satisfaction survey; the number of the answer is the survey's transaction. */
@Injectable({ providedIn: 'root' })
export class HappinessMeterClient extends client({
  createOrModifyOrRenewRequest: post('/happinessmeter', CreateResult, { body: HappinessMeterEntry }),
}) {}
