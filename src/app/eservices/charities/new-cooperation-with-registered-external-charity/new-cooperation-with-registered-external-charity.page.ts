import { Component, computed, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { forkJoin, map, Observable, of, tap } from 'rxjs';
import {
  NewModifyCooperationWithExternalCharitiesClient,
  NewModifyCooperationWithExternalCharitiesRequestDetail,
} from '../../../api/new-modify-cooperation-with-external-charities';
import {
  RegisterModifyExternalCharitysClient,
  RegisterModifyExternalCharitysRequestDetail,
} from '../../../api/register-modify-external-charitys';
import { getOptionValue, hasValue } from '../../../forms/option-lists.service';
import { Condition, isOptionSelected, Model } from '../../../forms/form-definition';
import { AttachmentEntry } from '../../../forms/form.service';
import { toNewAttachments } from '../../attachment-status';
import { getComparisonKey } from '../../request-form/request-data';
import { alreadyCancelled, notApproved, RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { BoardMemberList } from '../external-charity/board';
import { BoardMemberListComponent } from '../external-charity/board.component';
import { getCharityValues, getRegistrationValues } from '../external-charity/charity-values';
import { charityDocumentTypes } from '../external-charity/external-charity.definition';
import { definition } from './new-cooperation-with-registered-external-charity.definition';

type Cooperation = NewModifyCooperationWithExternalCharitiesRequestDetail;
type Charity = RegisterModifyExternalCharitysRequestDetail;

const REPORTS_DUE = 266990003;
const CHARITY_KEY = 'nameOfAssociationCenterOrFoundation';
/**
 * Keys of the data that the department copies from an approved cooperation to the registration of the external charity.
 * A correction contains all keys of a group or none, because the charity could lose documents that are missing there.
 */
const updatedCharityKeys = [['managerName'], ['boardOfDirectorsCooperating'], charityDocumentTypes];
const projectKeys = ['buildingProjects', 'sponsor', 'seasonalProjects'];
const title = 'forms.headers.cooperationWithRegisteredExternalCharity';
/** Error message if the user tries to upload reports before the permit has ended. */
const reportsTooEarly = { message: 'uploadReportsError', redirectTo: '/home' };

/** A renewal or correction accepts a board with fewer than three members, because its form cannot add members. */
const isRenewalOrCorrection: Condition = ({ modify, returnForCorrection }) => modify || returnForCorrection;

/** Whether the form shows the reports. "tooEarly" means that the user cannot upload them before the permit has ended. */
type ReportState = 'hidden' | 'visible' | 'tooEarly';

/**
 * Page where a charity requests a cooperation with an external charity. After the cooperation, the charity uploads its
 * reports here.
 */
@Component({
  selector: 'app-new-cooperation-with-registered-external-charity',
  imports: [BoardMemberListComponent, RequestFormComponent],
  template: `<app-request-form [page]="this"><app-board [board]="boardMemberList" /></app-request-form>`,
})
export class NewCooperationWithRegisteredExternalCharityPage extends RequestPage<Cooperation> {
  private readonly cooperationClient = inject(NewModifyCooperationWithExternalCharitiesClient);
  private readonly charityClient = inject(RegisterModifyExternalCharitysClient);

  protected readonly boardMemberList = new BoardMemberList(this, isRenewalOrCorrection);
  /** External charity of the stored cooperation. Undefined for a new request. */
  private charity?: Charity;
  private readonly reportState = signal<ReportState>('hidden');
  private readonly hasReportField = computed(() => this.reportState() === 'visible');

  override readonly config: RequestConfig<Cooperation> = {
    service: 'NewCooperationWithRegisteredExternalCharity',
    entityName: 'qz_nm_externalcooperation',
    client: this.cooperationClient,
    titles: { new: `${title}NewCooperation`, modify: `${title}RenewCooperation`, ...submittedTitles(title) },
    slugs: { modify: 'modify-cooperation-information' },
    accountMapping: {
      associationName: 'organization.name',
      addressCooperation: 'organization.addressInUae',
      telNo: 'loggedInUser.homeNumber',
      mobileNo: 'loggedInUser.mobileNumber',
      pOBox: 'loggedInUser.postOfficeBox',
      date: 'today',
    },
    definitions: {
      new: () => definition(({ value }) => this.showSelectedCharity(getOptionValue(value)), this.boardMemberList),
    },
    actionNeeded: { new: '1', modify: '4', completion: '1', correction: '1' },
    blockingErrors: [
      alreadyCancelled,
      { appliesTo: ({ canRenew }) => !canRenew, message: 'cantRenewCharity' },
      {
        appliesTo: ({ statusReason }) => isOptionSelected(statusReason, REPORTS_DUE),
        message: 'errorMessageFillReports',
      },
      notApproved,
      { appliesTo: () => this.reportState() === 'tooEarly', ...reportsTooEarly, modes: ['correction'] },
    ],
    needsCompletion: ({ documents }) => this.hasReportField() && !!this.charity && !documents?.['report'],
  };

  protected override getPermitNumberLabelKey() {
    return 'forms.labels.previousPermitNumber';
  }

  /** Returns the data for the conditions in the form definition. */
  protected override getFormlyFormState() {
    // Only a submitted request has a `requestedAction()`: what the charity has requested with it.
    const isSubmittedModification = this.requestedAction() === this.formService.actionNeeded.Modify;
    return {
      ...super.getFormlyFormState(),
      // Shows the field for the reports.
      pendingReports: this.hasReportField(),
      // Disables only one field: the CV of a board member.
      modifyDisabledFields: isSubmittedModification,
      // Shows the fields in which the user changes a board member.
      updateMemberData: this.boardMemberList.isEditingMember,
    };
  }

  /** Shows the data of the external charity that the user has selected. */
  private showSelectedCharity(charityId: unknown) {
    if (!hasValue(charityId)) return;
    this.loadForSelection(CHARITY_KEY, this.loadCharity(charityId), (charity) => {
      // If the charity fails to load, the empty record clears the data of the charity that the user selected before.
      this.showCharity(charity ?? new RegisterModifyExternalCharitysRequestDetail());
    });
  }

  private showCharity(charity: Charity) {
    const isNewCooperation = !this.storedRequest();
    if (isNewCooperation) this.patchModel(getRegistrationValues(charity));
    this.patchModel(this.getCharityFormValues(charity));
  }

  /** Loads an external charity. A response without an ID means that the charity does not exist. */
  private loadCharity(charityId: unknown): Observable<Charity> {
    return this.charityClient.getRequestById(String(charityId)).pipe(
      map((charity) => {
        if (!charity?.id) throw new Error('The external charity does not exist.');
        return charity;
      }),
    );
  }

  /** Returns the data, the files and the board members of an external charity as form values. */
  private getCharityFormValues(charity: Charity): Model {
    const fileEntries = charityDocumentTypes.map((documentType) => [
      documentType,
      toNewAttachments(charity.documents?.[documentType]),
    ]);
    const boardMembers = this.boardMemberList.createMemberRows(charity.boardOfDirectorsCooperating);
    return {
      ...getCharityValues(charity),
      ...Object.fromEntries(fileEntries),
      boardOfDirectorsCooperating: boardMembers.map(removeToJsonMethod),
    };
  }

  /** Loads the external charity of a cooperation, and finds out whether the form shows the reports. */
  protected override loadRelatedData(cooperation: Cooperation) {
    const charityId = getOptionValue(cooperation[CHARITY_KEY]);
    const charityCall = hasValue(charityId) ? this.loadCharity(charityId) : of(undefined);
    return forkJoin([charityCall, this.loadReportState(cooperation)]).pipe(
      tap(([charity, reportState]) => {
        this.charity = charity;
        this.reportState.set(reportState);
        this.showMessageIfTooEarlyForReports();
      }),
    );
  }

  /** Returns the data of the external charity, which the form shows together with the cooperation, and the reports. */
  protected override getFormValuesFromStoredRequest(cooperation: Cooperation): Model {
    const charityValues = this.charity ? this.getCharityFormValues(this.charity) : {};
    const report = this.hasReportField() ? this.getStoredFiles(cooperation, 'report') : [];
    // The API expects a list for the permit, which only the department adds.
    return { ...charityValues, report, permitdocument: [] };
  }

  /**
   * Finds out whether the form shows the reports about a cooperation. The charity uploads them when the permit has ended,
   * and uploads them again if the department returns them for correction.
   */
  private loadReportState({ id, statusReason, documents }: Cooperation): Observable<ReportState> {
    if (!this.isSubmittedRequest()) return of('hidden');
    const hasReports = !!documents?.['report'];
    const mustUploadReports = !hasReports && isOptionSelected(statusReason, REPORTS_DUE);
    const mustCorrectReports = hasReports && this.mode() === 'correction';
    if (mustUploadReports || mustCorrectReports) return this.loadStateOfRequiredReports(id!);
    return of(hasReports ? 'visible' : 'hidden');
  }

  /** Asks the API if the user can upload the reports now, or if it is too early because the permit has not ended yet. */
  private loadStateOfRequiredReports(cooperationId: string): Observable<ReportState> {
    const permission = this.cooperationClient.uploadReportsResponse(cooperationId);
    return permission.pipe(map((result) => (result?.canUploadReports ? 'visible' : 'tooEarly')));
  }

  /** Explains why the user cannot upload reports yet. For a correction, `blockingErrors` shows the same message. */
  private showMessageIfTooEarlyForReports() {
    const needsMessage = this.reportState() === 'tooEarly' && this.isReadOnly();
    if (!needsMessage) return;
    const message = this.translate.instant(`forms.notifications.submit.${reportsTooEarly.message}`);
    this.commonService.showMessageBar(message);
  }

  override hasCancelButton() {
    return this.mode() === 'preview';
  }

  /**
   * Adds the record of the external charity to the request body, because the API updates it together with the
   * cooperation.
   */
  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    const reports: AttachmentEntry[] = requestBody['report'] ?? [];
    const cooperation: Model = {
      ...this.getValuesToSubmit(requestBody),
      ...getProjectValues(requestBody),
      report: reports,
      // The reports are the only documents of the cooperation itself. All others belong to the charity.
      documents: getFileIds(reports),
    };
    return { ...cooperation, externalCharities: createCharityRecord(cooperation) };
  }

  /** Returns the form data for the request body. */
  private getValuesToSubmit(requestBody: Model): Model {
    // The API expects the time of the submit as the expiry date of a new cooperation.
    if (this.mode() === 'new') return { ...requestBody, licenseDateExpiry: new Date() };
    // The reports follow after the approval. Until then, the registration lacks the changes of this request.
    const isCorrectionBeforeApproval = this.mode() === 'correction' && !this.hasReportField();
    return isCorrectionBeforeApproval ? this.omitUnchangedCharityValues(requestBody) : requestBody;
  }

  /**
   * Omits the manager, the board members and the documents of the external charity that the user has not changed. The form
   * shows them as they are registered, so they would overwrite the changes of an earlier submit.
   */
  private omitUnchangedCharityValues(requestBody: Model): Model {
    const changedValues = { ...requestBody };
    const isUnchanged = (keys: string[]) => !keys.some((key) => this.hasUserChanged(key));
    for (const key of updatedCharityKeys.filter(isUnchanged).flat()) delete changedValues[key];
    return changedValues;
  }

  /** Whether the user has changed the value of a form field. */
  private hasUserChanged(fieldKey: string): boolean {
    return getComparisonKey(this.model()[fieldKey]) !== getComparisonKey(this.initialModel[fieldKey]);
  }
}

/**
 * Returns the record of the external charity for the request body. The API expects a copy of the cooperation, but with the
 * documents of the charity.
 */
function createCharityRecord(cooperation: Model): Model {
  const charityFiles = charityDocumentTypes.flatMap((documentType) => cooperation[documentType] ?? []);
  const fileIds = getFileIds(charityFiles);
  // Without the property `documents`, the charity keeps its stored files.
  return { ...cooperation, documents: fileIds.length ? fileIds : undefined };
}

const getFileIds = (files: AttachmentEntry[]): string[] => files.map(({ guid }) => guid);

/**
 * Returns a plain copy of a stored board member. The `toJSON()` method of the stored member would omit its files from the
 * request body.
 */
const removeToJsonMethod = (member: Model): Model => ({ ...member });

/** Returns the selected projects, and null for each empty dropdown. */
const getProjectValues = (requestBody: Model): Model =>
  Object.fromEntries(projectKeys.map((key) => [key, getOptionValue(requestBody[key]) ?? null]));

export const NewCooperationWithRegisteredExternalCharityPageModule: Routes = [
  { path: '', component: NewCooperationWithRegisteredExternalCharityPage },
];
