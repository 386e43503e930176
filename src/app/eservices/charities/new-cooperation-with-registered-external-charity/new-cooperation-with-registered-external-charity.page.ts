import { Component, inject, signal } from '@angular/core';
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
import { AttachmentEntry } from '../../../forms/form.service';
import { markAsNewAttachments, toPreviousAttachments } from '../../attachment-status';
import { getComparisonKey } from '../../request-form/request-data';
import { alreadyCancelled, notApproved, RequestConfig, submittedTitles } from '../../request-form/request-config';
import { RequestFormComponent } from '../../request-form/request-form.component';
import { RequestPage } from '../../request-form/request-page';
import { BoardMemberList } from '../external-charity/board';
import { BoardMemberListComponent } from '../external-charity/board.component';
import { getCharityValues } from '../external-charity/charity-values';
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
  private readonly hasReportField = signal(false);
  private canUploadReports = true;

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
      { appliesTo: () => !this.canUploadReports, ...reportsTooEarly, modes: ['correction'] },
    ],
    needsCompletion: ({ documents }) => this.hasReportField() && !!this.charity && !documents?.['report'],
  };

  protected override getPermitNumberLabelKey() {
    return 'forms.labels.previousPermitNumber';
  }

  /** Adds to the Formly state whether the report field is visible and whether the user is editing a board member. */
  protected override getFormlyFormState() {
    return {
      ...super.getFormlyFormState(),
      pendingReports: this.hasReportField(),
      modifyDisabledFields: this.requestedAction() === this.formService.actionNeeded.Modify,
      updateMemberData: this.boardMemberList.isEditingMember,
    };
  }

  /** Shows the data of the external charity that the user has selected. */
  private async showSelectedCharity(charityId: unknown) {
    if (!hasValue(charityId)) return;
    const charity = await this.loadForSelection(CHARITY_KEY, this.loadCharity(charityId));
    this.patchModel(this.getCharityFormValues(charity ?? new RegisterModifyExternalCharitysRequestDetail()));
  }

  private loadCharity(charityId: unknown): Observable<Charity> {
    return this.charityClient.getRequestById(String(charityId)).pipe(
      map((charity) => {
        if (!charity?.id) throw new Error('The external charity does not exist.');
        return charity;
      }),
    );
  }

  private getCharityFormValues(charity: Charity): Model {
    const files = charityDocumentTypes.map((documentType) => [
      documentType,
      toPreviousAttachments(charity.documents?.[documentType]),
    ]);
    return {
      ...getCharityValues(charity, this.storedRequest()),
      ...Object.fromEntries(files),
      boardOfDirectorsCooperating: this.boardMemberList.createMemberRows(charity.boardOfDirectorsCooperating),
    };
  }

  /** Loads the external charity of a cooperation. Also checks whether the user can upload reports. */
  protected override loadRelatedData(cooperation: Cooperation) {
    return forkJoin([this.loadStoredCharity(cooperation), this.prepareReportField(cooperation)]);
  }

  private loadStoredCharity(cooperation: Cooperation): Observable<unknown> {
    this.charity = undefined;
    const charityId = getOptionValue(cooperation[CHARITY_KEY]);
    if (!hasValue(charityId)) return of(undefined);
    return this.loadCharity(charityId).pipe(tap((charity) => (this.charity = charity)));
  }

  /** Returns the reports and the data of the external charity as form values. */
  protected override getFormValuesFromStoredRequest(cooperation: Cooperation): Model {
    return {
      ...(this.charity && this.getCharityFormValues(this.charity)),
      permitdocument: [],
      report: this.hasReportField() ? this.getStoredFiles(cooperation, 'report') : [],
    };
  }

  /** Shows the report field if the request contains reports or if the user can upload them now. */
  private prepareReportField({ id: cooperationId, statusReason, documents }: Cooperation): Observable<unknown> {
    const hasReports = !!documents?.['report'];
    const isCorrectionOfReports = hasReports && this.mode() === 'correction';
    const areReportsDue = !hasReports && isOptionSelected(statusReason, REPORTS_DUE);
    this.hasReportField.set(this.isSubmittedRequest() && hasReports);
    this.canUploadReports = true;
    const needsUpload = this.isSubmittedRequest() && (isCorrectionOfReports || areReportsDue);
    return needsUpload ? this.checkIfReportsCanBeUploaded(cooperationId!) : of(undefined);
  }

  /** Checks whether the permit has ended, because the user can upload reports only then. */
  private checkIfReportsCanBeUploaded(cooperationId: string): Observable<unknown> {
    return this.cooperationClient
      .uploadReportsResponse(cooperationId)
      .pipe(tap((result) => this.showOrHideReportField(!!result?.canUploadReports)));
  }

  /** Shows the upload field for reports, or hides it if it is too early for reports. */
  private showOrHideReportField(canUploadReports: boolean) {
    this.canUploadReports = canUploadReports;
    this.hasReportField.set(canUploadReports);
    const needsMessage = !canUploadReports && this.isReadOnly();
    if (!needsMessage) return;
    const message = this.translate.instant(`forms.notifications.submit.${reportsTooEarly.message}`);
    this.commonService.showMessageBar(message);
  }

  override hasCancelButton() {
    return this.mode() === 'preview';
  }

  /** Returns an error if the external charity has too few or too many board members. */
  protected override getErrorKeyShownFirst(): string | undefined {
    return this.isReadOnly() ? undefined : this.boardMemberList.focusMissingRow();
  }

  protected override getSubmitErrorKey(): string | undefined {
    return (
      this.focusFirstUploadError() ??
      (this.isReadOnly() ? undefined : this.boardMemberList.getMissingDocumentErrorKey())
    );
  }

  /**
   * Returns the keys of the charity data that the user has not changed. A correction does not submit this data, because
   * the stored request may contain newer values.
   */
  private getUnchangedCharityFieldKeys(): string[] {
    if (!this.isSubmittedRequest() || !this.charity) return [];
    const registrationKeys = [
      ...Object.keys(getCharityValues(this.charity, this.storedRequest())),
      ...charityDocumentTypes,
      this.boardMemberList.config.key,
    ];
    const isUnchanged = (key: string) =>
      getComparisonKey(this.model()[key]) === getComparisonKey(this.initialModel[key]);
    return registrationKeys.filter(isUnchanged);
  }

  /**
   * Converts the form values to the request body. The API expects the same data twice: for the cooperation and for the
   * external charity.
   */
  protected override adaptRequestBodyToApi(requestBody: Model): Model {
    const files = getFilesToSubmit(requestBody);
    const unchangedKeys = this.getUnchangedCharityFieldKeys();
    const cooperation = this.createCooperationData(requestBody, files);
    for (const key of unchangedKeys) delete cooperation[key];
    const changedDocumentTypes = charityDocumentTypes.filter((documentType) => !unchangedKeys.includes(documentType));
    const charityDocuments = changedDocumentTypes.length ? getFileIds(files, changedDocumentTypes) : undefined;
    return { ...cooperation, externalCharities: { ...cooperation, documents: charityDocuments } };
  }

  /** Returns the data of the cooperation for the request body. The only documents in it are the reports. */
  private createCooperationData(requestBody: Model, filesByType: FilesByType): Model {
    return {
      ...requestBody,
      ...filesByType,
      ...getProjectValues(requestBody),
      mainRequestId: requestBody['id'],
      boardOfDirectorsCooperating: this.boardMemberList.toRequestBody().map((member) => ({ ...member })),
      documents: getFileIds(filesByType, ['report']),
      previousDocuments: [],
      ...(this.mode() === 'new' && { licenseDateExpiry: new Date() }),
    };
  }
}

type FilesByType = Record<string, AttachmentEntry[]>;

/** Returns the files in the form, by document type. Marks them as new, so that the request submits them. */
function getFilesToSubmit(requestBody: Model): FilesByType {
  const files: FilesByType = {};
  for (const documentType of [...charityDocumentTypes, 'report']) {
    files[documentType] = markAsNewAttachments(requestBody[documentType] ?? []);
  }
  return files;
}

const getFileIds = (files: FilesByType, documentTypes: string[]): string[] =>
  documentTypes.flatMap((documentType) => files[documentType].map(({ guid }) => guid));

/** Returns the selected projects, and null for each empty dropdown. */
const getProjectValues = (requestBody: Model): Model =>
  Object.fromEntries(projectKeys.map((key) => [key, getOptionValue(requestBody[key]) ?? null]));

export const NewCooperationWithRegisteredExternalCharityPageModule: Routes = [
  { path: '', component: NewCooperationWithRegisteredExternalCharityPage },
];
