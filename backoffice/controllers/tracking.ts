/*
 * Lets a visitor list the requests for one service by phone number, and defines the controller for
 * cases. `createOTP` ties a one-time code to the phone number and the chosen service;
 * `getSubmittedServices` checks the code before it searches the store. The calls must come in this
 * order, because the second takes the service from the code and not from the body.
 */
import { AnonymousRequestClient } from '../../src/app/api/anonymous-request';
import { CasesClient } from '../../src/app/api/cases';
import { createController } from '../controller';
import { lookupLists } from '../data/lookups';
import { services } from '../data/services';
import {
  countByStatus,
  getRequestSummary,
  getServiceId,
  paginate,
  paginateAsOnlyPage,
  type Service,
  type StoredRequest,
} from '../requests';
import { codeCheckIds } from '../sessions';
import { createRequestController } from './requests';

/**
 * Returns the phone numbers with which a visitor can find a request: those in the form and those of the applicant's
 * account.
 */
const getPhoneNumbers = ({ values, owner }: StoredRequest) => [
  values['mobileNumber'],
  values['phoneNumber'],
  owner?.contact?.mobileNumber,
  owner?.loggedInUser?.mobileNumber,
];

/**
 * Brings 00971501234567 and 0501234567 to the same form. Other spellings, such as +971, stay
 * unchanged.
 */
const toNationalNumber = (number: unknown) => String(number).replace(/^00971/, '0');

/**
 * Without `number &&`, a missing number would become the text "undefined" and equal a missing
 * search value.
 */
const hasPhoneNumber = (request: StoredRequest, phoneNumber: unknown) =>
  getPhoneNumbers(request).some((number) => number && toNationalNumber(number) === toNationalNumber(phoneNumber));

/** The API returns this error ID if a phone number has no requests. */
const NO_REQUESTS_ERROR_ID = '6';

export const anonymousRequestController = createController(AnonymousRequestClient, {
  getSubRequestsOption: () =>
    Object.values<Service>(services).map((service) => ({
      value: getServiceId(service),
      label: service.name,
      requestEntityName: service.entity,
    })),

  createOTP({ backOffice, body }) {
    backOffice.oneTimeCodes.createCode(String(body['mobileNumber']), String(body['serviceType']));
    return { isSuccess: true };
  },

  getSubmittedServices({ backOffice: { oneTimeCodes, requestStore }, body }) {
    const phoneNumber = body['mobileNumber'];
    const codeCheck = oneTimeCodes.checkCode(phoneNumber, body['otp']);
    // A failed check gives an empty page and the reason, without status counts.
    if (codeCheck !== 'right') return { ...paginate([], 1, body['pageSize']), errorId: codeCheckIds[codeCheck] };
    const serviceId = oneTimeCodes.getLatestCode(phoneNumber)?.serviceId;
    const requestsOfService = requestStore.all.filter(({ service }) => getServiceId(service) === serviceId);
    const requests = requestsOfService.filter((request) => hasPhoneNumber(request, phoneNumber));
    // The counts cover all matching requests and not only one page.
    return {
      ...paginateAsOnlyPage(requests.map(getRequestSummary), body['pageIndex'], body['pageSize']),
      ...countByStatus(requests),
      errorId: requests.length ? undefined : NO_REQUESTS_ERROR_ID,
    };
  },
});

export const casesController = createRequestController(
  CasesClient,
  services.cases,
  {
    // Looks the case up and returns its number, but changes no state. An unknown number gives
    // `isSuccess: false`.
    updateStatusForCase({ backOffice, body }) {
      const request = backOffice.requestStore.findByRequestNumber(String(body['requestNumber']));
      return { isSuccess: request !== undefined, requestNumber: request?.number };
    },
  },
  {
    caseCategory: 2,
    problem: lookupLists['qz_mosqueproblem'][0].value,
    caseSubject: 'التكييف في المسجد',
    caseDetails: 'المكيف في المصلى الرئيسي لا يعمل منذ يومين.',
  },
);
