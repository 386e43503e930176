import { Injectable } from '@angular/core';
import { client, get, post, record } from './core';
import { cancellationProperties, CreateResult, storedCancellationProperties } from './shared';

export class CancelIslamicInstitutionsEmployeeRecruitmentRequest extends record(cancellationProperties()) {}

export class CancelIslamicInstitutionsEmployeeRecruitmentRequestDetail extends record(storedCancellationProperties()) {}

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
