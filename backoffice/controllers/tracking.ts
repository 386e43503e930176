import { AnonymousRequestClient } from '../../src/app/api/anonymous-request';
import { CasesClient } from '../../src/app/api/cases';
import { controller } from '../call';
import { recordLists } from '../data/records';
import { services } from '../data/services';
import { page, serviceId, statusCounts, summary, type Service, type StoredRequest } from '../requests';
import { codeAnswers } from '../sessions';
import { requestController } from './requests';

/** A visitor's number stands in what was sent, or with the account that sent it. */
const numbers = ({ values, owner }: StoredRequest) => [
  values['mobileNumber'],
  values['phoneNumber'],
  owner?.contact?.mobileNumber,
  owner?.loggedInUser?.mobileNumber,
];

const national = (number: unknown) => String(number).replace(/^00971/, '0');

export const anonymousRequestController = controller(AnonymousRequestClient, {
  getSubRequestsOption: () =>
    Object.values<Service>(services).map((service) => ({
      value: serviceId(service),
      label: service.name,
      requestEntityName: service.entity,
    })),

  createOTP({ office, body }) {
    office.codes.issue(String(body['mobileNumber']), String(body['serviceType']));
    return { isSuccess: true };
  },

  getSubmittedServices({ office, body }) {
    const check = office.codes.check(body['mobileNumber'], body['otp']);
    if (check !== 'right') return { ...page([], 1, body['pageSize']), errorId: codeAnswers[check] };
    const asked = office.codes.last(body['mobileNumber'])?.subject;
    const found = office.requests.all.filter(
      (request) =>
        serviceId(request.service) === asked &&
        numbers(request).some((number) => number && national(number) === national(body['mobileNumber'])),
    );
    return {
      ...page(found.map(summary), body['pageIndex'], body['pageSize']),
      ...statusCounts(found),
      errorId: found.length ? undefined : '6',
    };
  },
});

export const casesController = requestController(
  CasesClient,
  services.cases,
  {
    updateStatusForCase({ office, body }) {
      const request = office.requests.byNumber(String(body['requestNumber']));
      return { isSuccess: request !== undefined, requestNumber: request?.number };
    },
  },
  {
    caseCategory: 2,
    problem: recordLists['qz_mosqueproblem'][0].value,
    caseSubject: 'التكييف في المسجد',
    caseDetails: 'المكيف في المصلى الرئيسي لا يعمل منذ يومين.',
  },
);
