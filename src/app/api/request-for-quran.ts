import { Injectable } from '@angular/core';
import { client, date, flag, id, number, plain, post, record, recordList, text } from './core';
import { requestOperations } from './request-operations';
import { CreateResult, option, optionList, UpdateResult } from './shared';

/** The number of Quran copies that the user requests in one size. */
export class RequestForQuranQuranSizeList extends record({
  size: option(),
  numberOfCopies: number(),
}) {}

export class RequestForQuranRequestDetail extends record({
  id: id(),
  requesterId: id(),
  customerId: id(),
  itemId: id(),
  totalNumber: number(),
  mosqueName: text(),
  pickup: text(),
  otherDistributor: text(),
  centerName: text(),
  officialEntitiesName: text(),
  createdOn: date(),
  distributor: optionList(),
  idNumber: text(),
  passport: text(),
  country: option(),
  otherCountry: text(),
  city: text(),
  quranSizeList: recordList(() => RequestForQuranQuranSizeList),
  reviewComment: text(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
}) {}

/** The number of Quran copies that the department has in stock. */
export class RequestForQuranResult extends record({
  stocId: id(),
  bigSizeQty: number(),
  mediumSizeQty: number(),
  smallSizeQty: number(),
}) {}

@Injectable({ providedIn: 'root' })
export class RequestForQuranClient extends client({
  ...requestOperations('/requestforquran', RequestForQuranRequestDetail),
  createRequestForQuran: post('/requestforquran/createrequestforquran', CreateResult),
  getHolyQuranStock: post('/requestforquran/getholyquranstock', RequestForQuranResult),
  updateRequestToPayByTrackingNumber: post('/requestforquran/updaterequesttopaybytrackingnumber', UpdateResult),
}) {}
