import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { of } from 'rxjs';
import { AccountOrContactInfo } from '../../../api/auth';
import {
  RegisterInQuranMemorizationTolvaneCentersClient,
  RegisterInQuranMemorizationTolvaneCentersRequestDetail,
} from '../../../api/register-in-quran-memorization-tolvane-centers';
import { Model } from '../../../forms/definition';
import { ageOf, birthOf, fullName } from '../../request-form/applicant';
import { followRegion } from '../../request-form/follow-region';
import { RequestDeclaration, sent } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { definition } from './new-register-in-quaran-memorization-tolvane-centers.definition';

const title = 'forms.headers.registerInQuaranMemorization(TolvaneCenters)';
const tooYoung = { message: 'underAgeError', leadsTo: '/home' };

/** A grown-up joins a circle in which the Quran is memorized, or sends his child there. */
@Component({
  selector: 'app-new-register-in-quaran-memorization-tolvane-centers',
  imports: [RequestFormComponent],
  template: '<app-request-form [page]="this" />',
})
export class NewRegisterInQuaranMemorizationTolvaneCentersPage extends RequestPage<RegisterInQuranMemorizationTolvaneCentersRequestDetail> {
  override readonly request: RequestDeclaration<RegisterInQuranMemorizationTolvaneCentersRequestDetail> = {
    service: 'NewRegisterInCompetition',
    entityName: 'qz_registertolvaneworkshops',
    client: inject(RegisterInQuranMemorizationTolvaneCentersClient),
    termsAndConditions: { audience: '1', group: '10', card: '9' },
    disclaims: true,
    titles: { new: `${title}New`, ...sent(`${title}Modify`) },
    definitions: {
      new: () =>
        definition(
          { onChange: ({ value }) => this.takeBirth(value as string) },
          {
            onChange: ({ value }) => value && this.termsAndConditions.texts().length && this.termsAndConditions.show(),
          },
        ),
    },
  };

  constructor() {
    super();
    followRegion(this, {
      region: 'address',
      mosque: 'mosque',
      list: 'getMosquesByRegionIdandIncludeQuranMemoizations',
    });
  }

  protected override admission(account: AccountOrContactInfo | null) {
    const birth = account?.contact?.dateOfBirth;
    return of(birth && ageOf(birth, this.commonService) < 18 ? tooYoung : undefined);
  }

  /** The person tells himself what his account does not. */
  private takeBirth(birth: string) {
    this.fill({ age: ageOf(birth, this.commonService), ...(this.stored() && { dateofBirth: birth }) });
  }

  /** What a stored request says of the person himself outlasts a change of his account. */
  protected override prefill({ emailAddress, contact }: AccountOrContactInfo): Model {
    if (!contact) return {};
    const stored = this.stored();
    return {
      parentEmail: emailAddress,
      mobileNumber: contact.mobileNumber,
      parentMobileNumber: contact.mobileNumber,
      fullName: stored?.fullName ?? fullName(contact),
      nationality: stored?.nationality ?? contact.nationality,
      gender: contact.gender && (stored?.gender ?? contact.gender).value,
      ...birthOf(contact, this.commonService),
    };
  }

  protected override fromStored({ dateofBirth }: RegisterInQuranMemorizationTolvaneCentersRequestDetail) {
    return birthOf({ dateOfBirth: dateofBirth }, this.commonService);
  }
}

export const NewRegisterInQuaranMemorizationTolvaneCentersPageModule: Routes = [
  { path: '', component: NewRegisterInQuaranMemorizationTolvaneCentersPage },
];
