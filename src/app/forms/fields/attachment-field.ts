import { computed, DestroyRef, Directive, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormResetEvent } from '@angular/forms';
import { Router } from '@angular/router';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, forkJoin, Observable, retry, startWith, switchMap, takeUntil, tap } from 'rxjs';
import { formatUaeDate } from '../../api/core/uae-time';
import { DocumentsClient } from '../../api/documents';
import { DocumentType } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { LiveAnnouncer } from '../../common/page/live-announcer';
import { addNumberToFileName } from '../../device/file-names';
import { DOCUMENT_TYPES, FieldProps } from '../form-definition';
import { AttachmentEntry, FormService } from '../form.service';
import { FieldFocusService } from '../field-focus.service';
import { getDescriptionId } from './field-control.directives';

const MEGABYTE = 1024 * 1024;
const MAX_FILE_SIZE = 4 * MEGABYTE;

const UPLOAD_ERROR = 'forms.validations.attachmentsTakesTime';
const REJECTION_ERRORS = {
  type: 'forms.validations.invalidFileType',
  size: 'forms.validations.invalidFileSize',
};

export interface RejectedFile {
  name: string;
  reason: keyof typeof REJECTION_ERRORS;
}

/** Base class of the attachment fields: validates the selected files, uploads them and lists them. */
@Directive()
export abstract class AttachmentField extends FieldType<FieldTypeConfig<FieldProps>> implements OnInit {
  protected readonly common = inject(CommonService);
  protected readonly translate = inject(TranslateService);
  private readonly liveAnnouncer = inject(LiveAnnouncer);
  private readonly documents = inject(DocumentsClient);
  private readonly formService = inject(FormService);
  private readonly dialogs = inject(DialogService);
  private readonly fieldFocus = inject(FieldFocusService);
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly element: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly entries = signal<AttachmentEntry[]>([]);
  protected readonly rejectedFiles = signal<RejectedFile[]>([]);
  /** Text for screen readers: whether files are still uploading or all uploads are complete. */
  protected readonly uploadStatus = computed(() => {
    const uploads = this.entries().filter((entry) => entry.file && !entry.failed);
    if (!uploads.length) return '';
    const isUploading = uploads.some(({ guid }) => !guid);
    return this.translate.instant(`forms.notifications.attachment.${isUploading ? 'uploading' : 'uploaded'}`);
  });

  ngOnInit() {
    const { formControl, props } = this;
    props.checkUploads = () => this.retryUploadsAndGetError();
    if (!props.disabled) this.preloadDocumentType();
    formControl.valueChanges
      .pipe(startWith(formControl.value), takeUntilDestroyed(this.destroyRef))
      .subscribe((entries: AttachmentEntry[] | null) => this.entries.set(entries ?? []));
    formControl.events.pipe(takeUntilDestroyed(this.destroyRef)).subscribe((event) => {
      if (event instanceof FormResetEvent) this.removeFilesNotUploadedYet();
    });
  }

  /** Preloads the document type for the first upload. Ignores errors, because each upload loads the type again. */
  private preloadDocumentType() {
    this.loadDocumentType()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({ error: () => undefined });
  }

  /** Retries failed uploads and returns the translation key of the error that blocks the submit, if any. */
  private retryUploadsAndGetError(): string | undefined {
    if (this.destroyRef.destroyed) return undefined;
    this.retryFailedUploads();
    return this.getSubmitError();
  }

  /** Removes the files that are not uploaded yet. Called when the page resets the field. */
  protected removeFilesNotUploadedYet() {
    this.rejectedFiles.set([]);
  }

  /** Returns the translation key of the error that blocks the submit, if any. */
  protected getSubmitError(): string | undefined {
    const [rejectedFile] = this.rejectedFiles();
    if (rejectedFile) return REJECTION_ERRORS[rejectedFile.reason];
    const isUploading = this.entries().some(({ guid }) => !guid);
    return isUploading ? 'forms.notifications.attachment.errorMessageTitle' : undefined;
  }

  /** Loads the ID and name of the document type, which every upload needs. */
  private loadDocumentType(): Observable<unknown> {
    const { field, props } = this;
    const setDocumentType = (documentTypes: DocumentType[] | null) =>
      this.formService.setFileUploadAttachmentConfigValues([field], [String(field.key)], documentTypes ?? []);
    return this.documents.getDocumentConfiguration(props['entityName']).pipe(tap(setDocumentType));
  }

  protected get descriptionId() {
    return getDescriptionId(this.field);
  }

  /** The field label without the list of file types, for example "Passport" instead of "Passport (pdf, png)". */
  protected get labelWithoutFileTypes(): string {
    const { label = '', param = '' } = this.props;
    return label.replace(param, '').trim();
  }

  /** The file extensions that the field accepts. */
  protected get allowedFileTypes(): string[] {
    const { acceptedType, accept } = this.props;
    if (acceptedType?.length) return acceptedType;
    return accept === true ? ['png'] : DOCUMENT_TYPES;
  }

  protected get acceptsOnlyOneFile(): boolean {
    return this.props['multiple'] !== true && !!this.props['fileLimit'];
  }

  /** Returns the selected files that the field accepts. Lists files of a wrong type or size as rejected. */
  protected async validateSelectedFiles(files: File[]): Promise<Set<File>> {
    // In a field for one file, a new selection replaces the rejected file.
    if (this.acceptsOnlyOneFile) this.rejectedFiles.set([]);
    const renamedFiles = files.map((file) => this.renameJpegToJpgIfNeeded(file));
    const validFiles: File[] = [];
    for (const file of renamedFiles) {
      const rejectionReason = this.getRejectionReason(file);
      if (rejectionReason) this.rejectFile(file, rejectionReason);
      else validFiles.push(file);
    }
    const acceptedFiles = await this.reuseEarlierFileObjects(validFiles);
    // If the field is destroyed by now, the promise never resolves, so that no upload starts.
    if (this.destroyRef.destroyed) return new Promise(() => undefined);
    return acceptedFiles;
  }

  /** Renames "photo.jpeg" to "photo.jpg" if the field accepts only "jpg", because iPhone photos end in "jpeg". */
  private renameJpegToJpgIfNeeded(file: File): File {
    const acceptsJpgOnly = this.allowedFileTypes.includes('jpg') && !this.allowedFileTypes.includes('jpeg');
    const shouldRename = acceptsJpgOnly && getFileExtension(file) === 'jpeg';
    return shouldRename ? new File([file], file.name.replace(/jpeg$/i, 'jpg'), file) : file;
  }

  private getRejectionReason(file: File): RejectedFile['reason'] | undefined {
    if (file.size > MAX_FILE_SIZE) return 'size';
    if (!this.allowedFileTypes.includes(getFileExtension(file))) return 'type';
    return undefined;
  }

  /**
   * Replaces each file that the user has selected before by its earlier `File` object, so that the field can compare
   * files by reference.
   */
  private async reuseEarlierFileObjects(files: File[]): Promise<Set<File>> {
    const uniqueFiles = new Set<File>();
    for (const file of files) {
      const selectedFiles = this.allFileEntries.flatMap((entry) => entry.file ?? []);
      const knownFiles = [...selectedFiles, ...uniqueFiles];
      const isSameFile = await Promise.all(knownFiles.map((knownFile) => hasSameContent(knownFile, file)));
      const earlierFile = knownFiles.find((_, index) => isSameFile[index]);
      uniqueFiles.add(earlierFile ?? file);
    }
    return uniqueFiles;
  }

  /** All files of the field, including those that are not uploaded yet. */
  protected get allFileEntries(): AttachmentEntry[] {
    return this.entries();
  }

  /** Creates the entry of a selected file, with a name that no other file of the field has. */
  protected createAttachmentEntry(file: File): AttachmentEntry {
    const otherEntries = this.allFileEntries.filter(
      (entry) => entry.file !== file && !this.isReplacedByNextSelectedFile(entry),
    );
    const usedNames = otherEntries.map(({ name }) => name);
    return {
      name: getUniqueName(file, usedNames),
      guid: '',
      downloadUrl: '',
      uploaded: false,
      file: excludeFromJson(file),
    };
  }

  protected downloadFile(entry: AttachmentEntry) {
    this.common.downloadFile(entry, entry.downloadUrl);
  }

  /** Removes a file from the field. If the user has uploaded it here, deletes it in the back office first. */
  protected async removeUploadedFile(entry: AttachmentEntry) {
    if (this.common.isSubmitRunning) return;
    if (this.canDeleteStoredFile(entry)) {
      const response = await this.common.send(this.documents.deleteAttachment(entry.guid));
      const hasFailed = response === undefined;
      if (hasFailed) {
        this.dialogs.showError();
        return;
      }
    }
    // Compares the IDs and names of the files, because the entry objects may have been replaced by copies in the
    // meantime.
    this.setFileEntries(this.entries().filter(({ guid, name }) => guid !== entry.guid || name !== entry.name));
    dispatchInputEvent(this.element);
    this.announceRemovedFile(entry.name);
  }

  protected removeRejectedFile(rejectedFile: RejectedFile) {
    this.rejectedFiles.update((files) => files.filter((file) => file !== rejectedFile));
    this.announceRemovedFile(rejectedFile.name);
  }

  /** Announces that a file was removed, and focuses the field, because the clicked button no longer exists. */
  protected announceRemovedFile(fileName: string) {
    this.liveAnnouncer.announceMessage('ariaLabels.fileRemoved', { name: fileName });
    this.fieldFocus.getFocusableElement(this.field)?.focus();
  }

  /**
   * Whether the back office can delete its copy of a file: the user has uploaded the file here, and no submitted
   * request can use it.
   */
  private canDeleteStoredFile({ guid, file }: AttachmentEntry): boolean {
    const isUploadedHere = !!guid && !!file;
    const isRetained = !!this.props.retainedFiles?.some((retainedFile) => retainedFile.guid === guid);
    return isUploadedHere && !isRetained;
  }

  /** Whether the next selected file replaces this one: only a failed upload in a single-file field. */
  private isReplacedByNextSelectedFile({ failed }: AttachmentEntry): boolean {
    return !!failed && this.acceptsOnlyOneFile;
  }

  /** Adds a selected file to the field and uploads it. Replaces the earlier entry of the same file. */
  protected addAndUploadFile(entry: AttachmentEntry) {
    const entries = this.entries();
    const replacedEntries = entries.filter(
      (other) => other.file === entry.file || this.isReplacedByNextSelectedFile(other),
    );
    const isAlreadyAdded = replacedEntries.some((other) => !other.failed && hasSameExpiryDate(other, entry));
    if (isAlreadyAdded) return;

    const remainingEntries = entries.filter((other) => !replacedEntries.includes(other));
    const exceedsFileLimit = this.acceptsOnlyOneFile && remainingEntries.length > 0;
    if (exceedsFileLimit) {
      this.common.showMessageBar(this.translate.instant('forms.validations.maxFileLimit'));
      return;
    }

    // Removes the old entry first, because the removal cancels a running upload of the same file.
    if (replacedEntries.length) this.setFileEntries(remainingEntries);
    this.deleteReplacedFiles(replacedEntries);
    this.retryFailedUploads();
    this.setFileEntries([...this.entries(), entry]);
    this.uploadFile(entry);
  }

  /** Deletes replaced files in the back office. Ignores errors, because the field no longer shows these files. */
  private deleteReplacedFiles(entries: AttachmentEntry[]) {
    for (const entry of entries.filter((replacedEntry) => this.canDeleteStoredFile(replacedEntry)))
      this.documents.deleteAttachment(entry.guid).subscribe({ error: () => undefined });
  }

  /** Uploads failed files again, so that the user does not have to select them a second time. */
  private retryFailedUploads() {
    for (const entry of this.entries().filter(({ failed }) => failed)) {
      this.updateFileEntry(entry.file!, { failed: undefined });
      this.uploadFile(entry);
    }
  }

  /** Uploads a file and stores its document ID in the entry. Cancels the upload if the user removes the file. */
  private uploadFile(entry: AttachmentEntry) {
    const file = entry.file!;
    const pageUrl = this.router.url;
    const onError = () => this.markUploadAsFailed(file, pageUrl);
    const fileContent = defer(() => readAsDataUrl(file));
    const documentType = this.loadDocumentType().pipe(retry(1));
    forkJoin([fileContent, documentType])
      .pipe(
        switchMap(([fileContentBase64]) => this.callUploadApi(entry, fileContentBase64)),
        takeUntil(this.whenFileRemoved(file)),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({
        next: (document) => {
          if (document?.documentId)
            this.updateFileEntry(file, { guid: document.documentId, downloadUrl: document.documentUrl ?? '' });
          else onError();
        },
        error: onError,
      });
  }

  /** Emits when the field no longer contains the file. */
  private whenFileRemoved(file: File): Observable<unknown> {
    return this.formControl.valueChanges.pipe(filter(() => !this.entries().some((entry) => entry.file === file)));
  }

  private callUploadApi({ name, expDate, fileSize }: AttachmentEntry, fileContentBase64: string) {
    return this.documents.upload(this.props['entityName'], {
      fileName: name,
      expDate,
      description: this.props['documentConfigurationName'] ?? '',
      fileSize,
      source: 'Portal',
      configuration: { documentConfigurationId: this.props['documentConfigurationId'] ?? '' },
      fileContentBase64,
    });
  }

  /** Marks a file as failed. Shows an error message only if the user is still on the page of the upload. */
  private markUploadAsFailed(file: File, pageUrl: string) {
    this.updateFileEntry(file, { failed: true });
    const isOnUploadPage = this.router.url === pageUrl;
    if (isOnUploadPage && !this.dialogs.isShowingErrorCause)
      this.common.showMessageBar(this.translate.instant(UPLOAD_ERROR));
  }

  /** Shows a file in the list of rejected files. Replaces an earlier rejected file with the same name. */
  private rejectFile(file: File, reason: RejectedFile['reason']) {
    const { name } = file;
    this.rejectedFiles.update((files) => [
      ...files.filter((rejectedFile) => rejectedFile.name !== name),
      { name, reason },
    ]);
  }

  private updateFileEntry(file: File, changes: Partial<AttachmentEntry>) {
    this.setFileEntries(this.entries().map((entry) => (entry.file === file ? { ...entry, ...changes } : entry)));
  }

  private setFileEntries(entries: AttachmentEntry[]) {
    this.formControl.setValue(entries);
    this.formControl.markAsDirty();
  }
}

/** Returns the file name, with a number if another file already uses it: "photo (2).jpg". */
function getUniqueName(file: File, usedNames: string[]): string {
  let { name } = file;
  for (let count = 2; usedNames.includes(name); count++) name = addNumberToFileName(file.name, count);
  return name;
}

/** Whether two files have the same content. Their names prove nothing, because phones give all photos the same name. */
async function hasSameContent(one: File, other: File): Promise<boolean> {
  if (one.size !== other.size) return false;
  try {
    const [first, second] = await Promise.all([one, other].map(readAsDataUrl));
    return getBase64Content(first) === getBase64Content(second);
  } catch {
    return false;
  }
}

const hasSameExpiryDate = (one: AttachmentEntry, other: AttachmentEntry) =>
  formatUaeDate(one.expDate) === formatUaeDate(other.expDate);

const getBase64Content = (dataUrl: string) => dataUrl.split(',')[1];

const getFileExtension = ({ name }: File) => name.split('.').pop()!.toLowerCase();

/** Leaves the file out when its attachment entry is serialized as JSON for the API. */
const excludeFromJson = (file: File) => Object.assign(file, { toJSON: () => undefined });

const readAsDataUrl = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
