import { Injectable } from '@angular/core';
import { client, get, post, record } from './core';
import { cancellation, CreateResult, storedCancellation } from './shared';

export class CancelIslamicInstitutionsEmployeeRecruitmentRequest extends record(cancellation()) {}

export class CancelIslamicInstitutionsEmployeeRecruitmentRequestDetail extends record(storedCancellation()) {}

@Injectable({ providedIn: 'root' })
export class CancelIslamicInstitutionsEmployeeRecruitmentClient extends client({
  getRequest: get(
    '/cancelislamicinstitutionsemployeerecruitment/{number}/{type}',
    CancelIslamicInstitutionsEmployeeRecruitmentRequestDetail,
  ),
  cancelRequest: post('/cancelislamicinstitutionsemployeerecruitment', CreateResult, {
    body: CancelIslamicInstitutionsEmployeeRecruitmentRequest,
  }),
}) {}
