/*
 * Declares the shapes and the client for tent and meals distribution permits under
 * `/requestforissuingtentpermit`. The client spells out its calls and doesn't use the shared
 * request operations. One group creates, reads and reviews permits; the other, under `karsanow`,
 * covers history, documents, restaurant licences and a token. The history page reuses the shape
 * from `auth`.
 */
import { Injectable } from '@angular/core';
import { client, date, file, flag, get, id, nested, number, plain, post, record, recordList, text } from './core';
import { AuthHistoryPagedList } from './auth';
import { CreateResult, documentMap, option, UpdateResult } from './shared';

export class RequestForIssuingTentPermitLocation extends record({
  long: number(),
  lat: number(),
  address: text(),
}) {}

/** A permit for a tent or for meals distribution. The value 266990001 of `requestTypes` means meals distribution. */
export class RequestForIssuingTentPermitRequestDetail extends record({
  itemId: id(),
  id: id(),
  serviceName: text(),
  permitNumber: text(),
  remark: text(),
  landNumber: text(),
  idNumber: text(),
  requestTypes: option(),
  eventStartDate: date(),
  eventEndDate: date(),
  numberOfDailyMeals: number(),
  eventName: text(),
  donorName: text(),
  requerster: text(),
  creationDate: date(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
  statusCode: plain(),
  comment: text(),
  reviewComment: text(),
  doYouNeedElectricityService: flag(),
  numberOfAcs: number(),
  acCapacity: number(),
  numberOfLights: number(),
  loadOfEachLight: number(),
  otherLoads: number(),
  numberOfWorkingHours: number(),
  submissionDate: text(),
  color: text(),
  mobile: text(),
  location: nested(() => RequestForIssuingTentPermitLocation),
  documents: documentMap(),
}) {}

/**
 * Unlike the permit detail with its document map, this shape holds one file in its own fields:
 * `base64Content`, `fileName` and `documentId`. The content is Base64 text, in which 3 bytes take
 * 4 characters, so decode it before treating it as file data.
 */
export class RequestForIssuingTentPermitHistoryDetailsResult extends record({
  itemId: id(),
  id: id(),
  serviceName: text(),
  permitNumber: text(),
  remark: text(),
  statusCode: plain(),
  statusNumber: plain(),
  comment: text(),
  reviewComment: text(),
  submissionDate: text(),
  color: text(),
  mobile: text(),
  requerster: text(),
  base64Content: text(),
  fileName: text(),
  documentId: id(),
  isFound: flag(),
  isApproved: flag(),
  isCanceled: flag(),
}) {}

export class RequestForIssuingTentPermitErrors extends record({ message: text() }) {}

export class RequestForIssuingTentPermitTradeName extends record({ arabicName: text(), englishName: text() }) {}

/**
 * The dates are text, not `date()` fields, so parse them before comparing them with a date.
 */
export class RequestForIssuingTentPermitLicense extends record({
  gbn: plain(),
  expiryDate: text(),
  issueAuthority: text(),
  issueAuthorityLicenceNumber: text(),
  issueDate: text(),
  licenceMembers: plain(),
  status: plain(),
  tradeName: nested(() => RequestForIssuingTentPermitTradeName),
}) {}

export class RequestForIssuingTentPermitGetLicenseDataByGTLNumber extends record({
  license: nested(() => RequestForIssuingTentPermitLicense),
}) {}

/**
 * This level and the one below it add no data of their own. They just mirror the nesting of the
 * answer, so removing one would break the path to the licence.
 */
export class RequestForIssuingTentPermitData extends record({
  getLicenseDataByGTLNumber: nested(() => RequestForIssuingTentPermitGetLicenseDataByGTLNumber),
}) {}

/**
 * The trade name lies deep in the result: `data`, `getLicenseDataByGTLNumber`, `license`,
 * `tradeName`, then `arabicName` or `englishName`. `name` and `dateExpiry` are available at the
 * top without that descent. Check `isFound` and `isExpiry` separately, since they are independent
 * flags.
 */
export class RequestForIssuingTentPermitRestaurantResult extends record({
  isFound: flag(),
  isExpiry: flag(),
  name: text(),
  dateExpiry: text(),
  data: nested(() => RequestForIssuingTentPermitData),
  errors: recordList(() => RequestForIssuingTentPermitErrors),
}) {}

/**
 * The keys with underscores are the field names of an OAuth 2.0 token response and must keep that
 * spelling. By that standard `expires_in` is a lifetime in seconds and not a point in time: 3600
 * means one hour after the token was issued.
 */
export class RequestForIssuingTentPermitTokenResult extends record({
  access_token: text(),
  token_type: text(),
  expires_in: number(),
  scope: text(),
}) {}

/**
 * `create` and `createRequestForIssuingTentPermit` return the same result shape but post to
 * different paths, so they aren't interchangeable. `getRequest` needs the `type` as well as the
 * number, because both are part of the path. `getDocumentById` is declared with `file` instead of
 * a record class, so its result isn't one of the shapes above. The calls under `karsanow` are
 * posts, apart from `getToken`.
 */
@Injectable({ providedIn: 'root' })
export class RequestForIssuingTentPermitClient extends client({
  create: post('/requestforissuingtentpermit', CreateResult),
  getRequest: get('/requestforissuingtentpermit/{number}/{type}', RequestForIssuingTentPermitRequestDetail),
  review: post('/requestforissuingtentpermit/review/{requestNumber}', UpdateResult),
  createRequestForIssuingTentPermit: post(
    '/requestforissuingtentpermit/createrequestforissuingtentpermit',
    CreateResult,
  ),
  updateSmartBoxeForKarsaNow: post('/requestforissuingtentpermit/karsanow/updatedistrbutionofmeals', UpdateResult),
  getResponseForKarsaNowByEmailSmartBoxe: post(
    '/requestforissuingtentpermit/karsanow/getresponsebyemail',
    AuthHistoryPagedList,
  ),
  getHistoryDetailsForKarsaNowByIdSmartBoxe: post(
    '/requestforissuingtentpermit/karsanow/gethistorydetailsbyid',
    RequestForIssuingTentPermitHistoryDetailsResult,
  ),
  getDocumentById: post('/requestforissuingtentpermit/karsanow/getdocumentbyid', file),
  getRestaurantByLicenseNumber: post(
    '/requestforissuingtentpermit/karsanow/getrestaurantbylicensenumber',
    RequestForIssuingTentPermitRestaurantResult,
  ),
  getToken: get('/requestforissuingtentpermit/karsanow/gettoken', RequestForIssuingTentPermitTokenResult),
}) {}
