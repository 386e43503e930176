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
import { isOptionSelected, Model } from '../../../forms/form-definition';
import { markAsNewAttachments, emptyPermitDocument, toStoredAttachments } from '../../attachment-status';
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
const projectKeys = ['buildingProjects', 'sponsor', 'seasonalProjects'];
const title = 'forms.headers.cooperationWithRegisteredExternalCharity';
/** Error message if the user tries to upload reports before the permit has ended. */
const reportsTooEarly = { message: 'uploadReportsError', redirectTo: '/home' };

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

  protected readonly boardMemberList = new BoardMemberList(this);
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
    const isSubmittedModification = this.requestedAction() === this.formService.actionNeeded.Modify;
    return {
      ...super.getFormlyFormState(),
      // Shows the field for the reports.
      pendingReports: this.hasReportField(),
      // Disables the field for the CV of a board member.
      modifyDisabledFields: isSubmittedModification,
      // Shows the fields in which the user changes a board member.
      updateMemberData: this.boardMemberList.isEditingMember,
    };
  }

  /** Shows the data of the external charity that the user has selected. */
  private async showSelectedCharity(charityId: unknown) {
    if (!hasValue(charityId)) return;
    const charity = await this.loadForSelection(CHARITY_KEY, this.loadCharity(charityId));
    // If the charity fails to load, the empty record clears the data of the charity that the user selected before.
    this.showCharity(charity ?? new RegisterModifyExternalCharitysRequestDetail());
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
      toStoredAttachments(charity.documents?.[documentType]),
    ]);
    return {
      ...getCharityValues(charity),
      ...Object.fromEntries(fileEntries),
      boardOfDirectorsCooperating: this.boardMemberList.createMemberRows(charity.boardOfDirectorsCooperating),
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
    return { ...charityValues, ...emptyPermitDocument, report };
  }

  /** Finds out whether the form shows the reports about a cooperation. */
  private loadReportState({ id, statusReason, documents }: Cooperation): Observable<ReportState> {
    if (!this.isSubmittedRequest()) return of('hidden');
    const hasReports = !!documents?.['report'];
    const mustUploadReports = !hasReports && isOptionSelected(statusReason, REPORTS_DUE);
    const mustCorrectReports = hasReports && this.mode() === 'correction';
    if (mustUploadReports || mustCorrectReports) return this.checkIfTooEarlyForReports(id!);
    return of(hasReports ? 'visible' : 'hidden');
  }

  /** Asks the API whether the user can upload the reports. This is not possible before the permit has ended. */
  private checkIfTooEarlyForReports(cooperationId: string): Observable<ReportState> {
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
   * The API updates two records with one request body: the cooperation, and in `externalCharities` the external charity.
   * Both get the same values, but different documents.
   */
  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    const values = this.getSharedValues(requestBody);
    // A submitted request may be older than the data of the charity, so the app submits only what the user has changed.
    if (this.isSubmittedRequest()) for (const key of this.getUnchangedCharityKeys()) delete values[key];
    const charityFileIds = getFileIds(values, charityDocumentTypes);
    // Without the property `documents`, the charity keeps its stored files.
    const charityDocuments = charityFileIds.length ? charityFileIds : undefined;
    return {
      ...values,
      documents: getFileIds(values, ['report']),
      externalCharities: { ...values, documents: charityDocuments },
    };
  }

  /** Returns the values that the request body contains for both the cooperation and the external charity. */
  private getSharedValues(requestBody: Model): Model {
    const boardMembers: Model[] = requestBody['boardOfDirectorsCooperating'];
    const sharedValues: Model = {
      ...requestBody,
      ...getProjectValues(requestBody),
      ...getFilesMarkedAsNew(requestBody),
      // All files are submitted as new documents.
      previousDocuments: [],
      // Plain objects, because the `toJSON()` method of a stored member would omit the files.
      boardOfDirectorsCooperating: boardMembers.map((member) => ({ ...member })),
    };
    // For a new cooperation, the API expects the time of the submit as the expiry date.
    if (this.mode() === 'new') sharedValues['licenseDateExpiry'] = new Date();
    return sharedValues;
  }

  /** Returns the keys of the external charity's data that the user has not changed. */
  private getUnchangedCharityKeys(): string[] {
    const charityValues = this.charity ? this.getCharityFormValues(this.charity) : {};
    return Object.keys(charityValues).filter((key) => !this.hasUserChanged(key));
  }

  /** Whether the user has changed the value of a form field. */
  private hasUserChanged(fieldKey: string): boolean {
    return getComparisonKey(this.model()[fieldKey]) !== getComparisonKey(this.initialModel[fieldKey]);
  }
}

/** Returns all files in the form, by document type. Marks them as new, so that the request submits them. */
function getFilesMarkedAsNew(requestBody: Model): Model {
  const documentTypes = [...charityDocumentTypes, 'report'];
  return Object.fromEntries(documentTypes.map((type) => [type, markAsNewAttachments(requestBody[type] ?? [])]));
}

/** Returns the IDs of all files of these document types. */
const getFileIds = (requestBody: Model, documentTypes: string[]): string[] =>
  documentTypes.flatMap((documentType) => requestBody[documentType] ?? []).map(({ guid }) => guid);

/** Returns the selected projects, and null for each empty dropdown. */
const getProjectValues = (requestBody: Model): Model =>
  Object.fromEntries(projectKeys.map((key) => [key, getOptionValue(requestBody[key]) ?? null]));

export const NewCooperationWithRegisteredExternalCharityPageModule: Routes = [
  { path: '', component: NewCooperationWithRegisteredExternalCharityPage },
];
