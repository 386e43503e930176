import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { of, switchMap } from 'rxjs';
import {
  NewCharitiesLicenseRegistrationClient,
  NewCharitiesLicenseRegistrationRequestDetail,
} from '../../../api/new-charities-license-registration';
import {
  RenewModifyCharitiesLicenseRegistrationClient,
  RenewModifyCharitiesLicenseRegistrationRequestDetail,
} from '../../../api/renew-modify-charities-license-registration';
import { chosen, Model } from '../../../forms/definition';
import { cancelled, notApproved, renewed, RequestDeclaration } from '../../request-form/request-declaration';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import { boardMember, EVENING, MORNING, newDefinition, storedDefinition } from './new-licensing-charities.definition';

/** New licences are kept by one controller, their renewals and modifications by another. */
type Licence = NewCharitiesLicenseRegistrationRequestDetail | RenewModifyCharitiesLicenseRegistrationRequestDetail;

/** A charity applies for its licence, and renews or changes it. */
@Component({
  selector: 'app-new-licensing-charities',
  imports: [RequestFormComponent, RowListComponent],
  template: `<app-request-form [page]="this"><app-row-list [list]="board" /></app-request-form>`,
})
export class NewLicensingCharitiesPage extends RequestPage<Licence> {
  private readonly licences = inject(NewCharitiesLicenseRegistrationClient);
  private readonly changes = inject(RenewModifyCharitiesLicenseRegistrationClient);

  readonly board = new RowList(this, {
    key: 'boardOfDirectorsList',
    caption: 'forms.labels.BoardofDirectors',
    cells: boardMember,
    checked: ['phoneNumberOfDirectors', 'emailAddressOfDirectors'],
    least: 3,
    most: 15,
    texts: {
      incomplete: 'forms.validations.fillNessacryBoard',
      count: 'forms.notifications.submit.employeeErrorMessage',
      remove: 'forms.notifications.submit.removeEmplyoee',
    },
    delete: (id) => this.licences.deletBoardOfDirectors(id),
  });

  override readonly request: RequestDeclaration<Licence> = {
    service: 'NewLicensingCharities',
    followUps: { renew: 'RenewLicensingCharities', modify: 'ModifyLicensingCharities' },
    entityName: 'qz_charities_newlicense',
    client: this.licences,
    titles: {
      new: 'forms.headers.newLicenseRegistration',
      renew: 'forms.headers.licenseRegistrationRenew',
      modify: 'forms.headers.modifyLicensingCharities',
      preview: 'forms.headers.licenseRegistrationPreview',
      correction: 'forms.headers.licenseRegistrationRenew',
    },
    slugs: { renew: 'renew-event', modify: 'modify-event' },
    account: { requestProvider: 'organization.name' },
    definitions: {
      new: () => newDefinition(() => this.board.add()),
      stored: () => storedDefinition(() => this.board.add()),
    },
    actionNeeded: { new: '1', renew: '2', modify: '4', preview: '2', correction: '2' },
    refusals: [
      notApproved,
      renewed,
      cancelled,
      {
        when: (licence) => isFirst(licence) && licence.canRenew,
        message: 'canModifyExternalCharity',
        modes: ['modify'],
      },
      { when: (licence) => isFirst(licence) && !licence.canRenew, message: 'cantRenew', modes: ['renew'] },
    ],
  };

  /** The licence is for the charity that is signed in, of which the form shows nothing. */
  override lacksApplicant() {
    return !this.auth.isAuth.value && this.phase() === 'form';
  }

  protected override read(number: string, kind: 'request' | 'permit') {
    return this.licences
      .getRequest(number, kind)
      .pipe(switchMap((licence) => (licence?.isFound ? of(licence) : this.changes.getRequest(number, kind))));
  }

  protected override send(body: Model) {
    const first = this.mode() === 'new' || (this.mode() === 'correction' && isFirst(this.stored()));
    return super.send(body, first ? this.licences : this.changes);
  }

  override sharesPermit() {
    return !isFirst(this.stored());
  }

  /** A submitted request tells whether it renews or changes a licence. */
  protected override stateOf() {
    const state = super.stateOf();
    return { ...state, renew: state['renew'] || this.action() === '2', modified: this.action() === '4' };
  }

  protected override numberCaption() {
    return this.mode() === 'renew' ? 'forms.labels.previousPermitNumber' : super.numberCaption();
  }

  protected override surveyed() {
    return this.action() === '2' ? 'RenewLicensingCharities' : super.surveyed();
  }

  /** A change has a reason of its own. The times of a period in which the charity does not work are left out. */
  protected override fromStored({ workingPeriod }: Licence): Model {
    const morning = chosen(workingPeriod, MORNING);
    const evening = chosen(workingPeriod, EVENING);
    return {
      ...(!this.opensStored() && { modificationReason: undefined }),
      ...(morning && !evening && { workingStartTimeEvening: null, workingEndTimeEvening: null }),
      ...(evening && !morning && { workingStartTimeMorning: null, workingEndTimeMorning: null }),
    };
  }
}

const isFirst = (licence?: Licence) => licence instanceof NewCharitiesLicenseRegistrationRequestDetail;

export const NewLicensingCharitiesPageModule: Routes = [{ path: '', component: NewLicensingCharitiesPage }];
