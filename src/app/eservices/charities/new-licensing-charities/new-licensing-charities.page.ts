import { Component, computed, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { catchError, of, switchMap } from 'rxjs';
import {
  NewCharitiesLicenseRegistrationClient,
  NewCharitiesLicenseRegistrationRequestDetail,
} from '../../../api/new-charities-license-registration';
import {
  RenewModifyCharitiesLicenseRegistrationClient,
  RenewModifyCharitiesLicenseRegistrationRequestDetail,
} from '../../../api/renew-modify-charities-license-registration';
import { isOptionSelected, Model } from '../../../forms/form-definition';
import {
  alreadyCancelled,
  alreadyRenewed,
  notApproved,
  RequestConfig,
  toNullIfNotFound,
} from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { RowList } from '../../request-form/row-list';
import { RowListComponent } from '../../request-form/row-list.component';
import {
  boardMemberColumns,
  EVENING,
  MORNING,
  newDefinition,
  storedDefinition,
} from './new-licensing-charities.definition';

/** Stored licence of a charity: a new licence, or its renewal or modification. */
type Licence = NewCharitiesLicenseRegistrationRequestDetail | RenewModifyCharitiesLicenseRegistrationRequestDetail;

/** Page where a charity requests, renews or modifies its licence. */
@Component({
  selector: 'app-new-licensing-charities',
  imports: [RequestFormComponent, RowListComponent],
  template: `<app-request-form [page]="this"><app-row-list [list]="board" /></app-request-form>`,
})
export class NewLicensingCharitiesPage extends RequestPage<Licence> {
  private readonly newLicenceClient = inject(NewCharitiesLicenseRegistrationClient);
  private readonly followUpClient = inject(RenewModifyCharitiesLicenseRegistrationClient);

  readonly board = new RowList(this, {
    key: 'boardOfDirectorsList',
    titleKey: 'forms.labels.BoardofDirectors',
    columns: boardMemberColumns,
    validatedFields: ['phoneNumberOfDirectors', 'emailAddressOfDirectors'],
    minRows: 3,
    maxRows: 15,
    messages: {
      incomplete: 'forms.validations.fillNessacryBoard',
      count: 'forms.notifications.submit.employeeErrorMessage',
      remove: 'forms.notifications.submit.removeEmplyoee',
    },
    marksAllAddedRowsAsNew: true,
    deleteStoredRow: (id) => this.newLicenceClient.deletBoardOfDirectors(id),
  });

  override readonly config: RequestConfig<Licence> = {
    service: 'NewLicensingCharities',
    followUpServices: { renew: 'RenewLicensingCharities', modify: 'ModifyLicensingCharities' },
    entityName: 'qz_charities_newlicense',
    client: this.newLicenceClient,
    titles: {
      new: 'forms.headers.newLicenseRegistration',
      renew: 'forms.headers.licenseRegistrationRenew',
      modify: 'forms.headers.modifyLicensingCharities',
      preview: 'forms.headers.licenseRegistrationPreview',
      correction: 'forms.headers.licenseRegistrationRenew',
    },
    slugs: { renew: 'renew-event', modify: 'modify-event' },
    accountMapping: { requestProvider: 'organization.name' },
    definitions: {
      new: () => newDefinition(this.board),
      stored: () => storedDefinition(this.board),
    },
    actionNeeded: { new: '1', renew: '2', modify: '4', preview: '2', correction: '2' },
    blockingErrors: [
      notApproved,
      alreadyRenewed,
      alreadyCancelled,
      {
        appliesTo: (licence) => isNewLicence(licence) && licence.canRenew,
        message: 'canModifyExternalCharity',
        modes: ['modify'],
      },
      { appliesTo: (licence) => isNewLicence(licence) && !licence.canRenew, message: 'cantRenew', modes: ['renew'] },
    ],
  };

  /** Whether the user renews the licence. Also true for a submitted renewal. */
  private readonly isRenewal = computed(() => {
    // After its first correction, any licence can have this code, because every correction is submitted with it.
    const hasRenewalCode = this.requestedAction() === this.formService.actionNeeded.Renew;
    return this.mode() === 'renew' || (hasRenewalCode && this.isPermitFollowUp() && !this.isModification());
  });

  /** Whether the user modifies the licence. Also true for a submitted modification. */
  private readonly isModification = computed(() => {
    // Only a modification has a reason. It keeps this reason when a correction changes its code.
    const hasReason = this.isPermitFollowUp() && !!this.submittedRequest()?.modificationReason;
    return this.mode() === 'modify' || hasReason || this.requestedAction() === this.formService.actionNeeded.Modify;
  });

  /** Requires a sign-in for all forms of this page. */
  override needsSignIn() {
    return !this.auth.isAuth.value && this.phase() === 'form';
  }

  /** Loads a licence by its number. Searches the new licences first, then the renewals and modifications. */
  protected override loadStoredRequest(requestOrPermitNumber: string, numberType: 'request' | 'permit') {
    return this.newLicenceClient.getRequest(requestOrPermitNumber, numberType).pipe(
      catchError(toNullIfNotFound),
      switchMap((licence) => {
        if (licence?.isFound) return of(licence);
        return this.followUpClient.getRequest(requestOrPermitNumber, numberType);
      }),
    );
  }

  protected override submitRequestBody(requestBody: Model) {
    const isCorrectionOfNewLicence = this.mode() === 'correction' && isNewLicence(this.storedRequest());
    const isNew = this.mode() === 'new' || isCorrectionOfNewLicence;
    // Renewals and modifications have an API of their own.
    return super.submitRequestBody(requestBody, isNew ? this.newLicenceClient : this.followUpClient);
  }

  override isPermitFollowUp() {
    return !isNewLicence(this.storedRequest());
  }

  protected override getFormlyFormState() {
    return { ...super.getFormlyFormState(), renew: this.isRenewal(), modify: this.isModification() };
  }

  protected override getPermitNumberLabelKey() {
    return this.mode() === 'renew' ? 'forms.labels.previousPermitNumber' : super.getPermitNumberLabelKey();
  }

  protected override getSurveyedService() {
    return this.isRenewal() ? 'RenewLicensingCharities' : super.getSurveyedService();
  }

  protected override getFormValuesFromStoredRequest(licence: Licence): Model {
    const unusedWorkingTimes = getUnusedWorkingTimes(licence);
    if (this.isSubmittedRequest()) return unusedWorkingTimes;
    // The licence can contain the reason of an earlier modification, but each modification needs its own reason.
    return { ...unusedWorkingTimes, modificationReason: undefined };
  }

  /** Clears the stored working times that belong to a period which the user has not selected. The form hides them. */
  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    return this.storedRequest() ? { ...requestBody, ...getUnusedWorkingTimes(requestBody) } : requestBody;
  }
}

/**
 * Returns null for the working times in the morning or evening if the charity is closed then. A licence without working
 * periods keeps all its times.
 */
function getUnusedWorkingTimes({ workingPeriod }: Model): Model {
  const isOpenInMorning = isOptionSelected(workingPeriod, MORNING);
  const isOpenInEvening = isOptionSelected(workingPeriod, EVENING);
  if (isOpenInMorning === isOpenInEvening) return {};
  return isOpenInMorning
    ? { workingStartTimeEvening: null, workingEndTimeEvening: null }
    : { workingStartTimeMorning: null, workingEndTimeMorning: null };
}

const isNewLicence = (licence?: Licence) => licence instanceof NewCharitiesLicenseRegistrationRequestDetail;

export const NewLicensingCharitiesPageModule: Routes = [{ path: '', component: NewLicensingCharitiesPage }];
