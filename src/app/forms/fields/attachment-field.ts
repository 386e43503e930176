import { computed, DestroyRef, Directive, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormResetEvent } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';
import { catchError, filter, firstValueFrom, of, retry, startWith } from 'rxjs';
import { DocumentsClient } from '../../api/documents';
import { CommonService } from '../../common/common.service';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { LiveAnnouncer } from '../../common/page/live-announcer';
import { addNumberToFileName } from '../../device/file-names';
import { DOCUMENT_TYPES, FieldProps } from '../form-definition';
import { AttachmentEntry, findDocumentType } from '../form.service';
import { FieldFocusService } from '../field-focus.service';
import { getDescriptionId } from './field-control.directives';

const MEGABYTE = 1024 * 1024;
const MAX_FILE_SIZE = 4 * MEGABYTE;

const REJECTION_ERRORS = {
  type: 'forms.validations.invalidFileType',
  size: 'forms.validations.invalidFileSize',
};

/** IDs of the documents that a submitted request may contain, so that the back office must keep them. */
const submittedDocumentIds = new Set<string>();

export interface RejectedFile {
  name: string;
  reason: keyof typeof REJECTION_ERRORS;
}

/** Base class of the attachment fields: checks the selected files, uploads them and lists them. */
@Directive()
export abstract class AttachmentField extends FieldType<FieldTypeConfig<FieldProps>> implements OnInit {
  protected readonly common = inject(CommonService);
  protected readonly translate = inject(TranslateService);
  private readonly liveAnnouncer = inject(LiveAnnouncer);
  private readonly documents = inject(DocumentsClient);
  private readonly fieldFocus = inject(FieldFocusService);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly element: HTMLElement = inject(ElementRef).nativeElement;

  /** The value of the field. A file is uploading until it has a document ID or has failed. */
  protected readonly entries = signal<AttachmentEntry[]>([]);
  protected readonly rejectedFiles = signal<RejectedFile[]>([]);
  private readonly runningUploads = new Set<AttachmentEntry>();
  /** Text for screen readers: whether files are still uploading or all uploads are complete. */
  protected readonly uploadStatus = computed(() => {
    const uploads = this.entries().filter(({ file, failed }) => file && !failed);
    if (!uploads.length) return '';
    const isUploading = uploads.some(({ guid }) => !guid);
    return this.translate.instant(`forms.notifications.attachment.${isUploading ? 'uploading' : 'uploaded'}`);
  });

  ngOnInit() {
    const { formControl, props } = this;
    // The page finds these functions in the field's `props` and calls them when the user submits the form.
    props.prepareFiles = () => this.prepareFiles();
    props.getFileError = () => this.getFileError();

    formControl.valueChanges
      .pipe(startWith(formControl.value), takeUntilDestroyed(this.destroyRef))
      .subscribe((entries) => this.showAndUploadFiles(entries ?? []));
    // A reset clears only the value, so the field must remove the rejected files itself.
    formControl.events
      .pipe(
        filter((event) => event instanceof FormResetEvent),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => this.removeFilesNotInValue());
  }

  /** Shows the files of the field value, and uploads those that are not uploaded yet. */
  private showAndUploadFiles(entries: AttachmentEntry[]) {
    this.entries.set(entries);
    this.startMissingUploads();
  }

  /** Starts the uploads of new files, and of files in a restored draft whose uploads were interrupted. */
  private startMissingUploads() {
    for (const entry of this.entries()) {
      const needsUpload = !!entry.file && !entry.guid && !entry.failed;
      if (needsUpload && !this.runningUploads.has(entry)) this.uploadFile(entry);
    }
  }

  /**
   * Uploads a file and stores the ID of its document, or marks the file as failed. Changes the entry object itself. If the
   * user leaves the page during the upload, the draft of the form contains the same object and so gets the ID, too.
   */
  private async uploadFile(entry: AttachmentEntry) {
    this.runningUploads.add(entry);
    const document = await this.callUploadApi(entry).catch(() => undefined);
    this.runningUploads.delete(entry);
    if (document?.documentId) {
      entry.guid = document.documentId;
      entry.downloadUrl = document.documentUrl ?? '';
    } else {
      entry.failed = true;
      this.common.showMessageBar(this.translate.instant('forms.validations.attachmentsTakesTime'));
    }
    this.updateValue();
  }

  /** Uploads a file as a document of the type that the field is for. The field key is the name of this type. */
  private async callUploadApi({ file, name, expDate, fileSize }: AttachmentEntry) {
    const entityName: string = this.props['entityName'];
    const fileContentBase64 = await readAsDataUrl(file!);
    const documentTypes = await firstValueFrom(this.loadDocumentTypes(entityName));
    // Undefined for some fields, and if the types fail to load. The API accepts documents without a type.
    const documentType = findDocumentType(String(this.key), documentTypes);
    const upload = this.documents.upload(entityName, {
      fileName: name,
      expDate,
      description: documentType?.documentConfigurationName ?? '',
      fileSize,
      source: 'Portal',
      configuration: { documentConfigurationId: documentType?.documentConfigurationId ?? '' },
      fileContentBase64,
    });
    return firstValueFrom(upload);
  }

  /** Loads the document types of a form. Repeats a failed call once, and then returns null. */
  private loadDocumentTypes(entityName: string) {
    return this.documents.getDocumentConfiguration(entityName).pipe(
      retry(1),
      catchError(() => of(null)),
    );
  }

  /** Prepares the files for the submit: repeats failed uploads, and protects uploaded documents from deletion. */
  private prepareFiles() {
    // The back office may receive the request, even if its response is lost.
    for (const { guid } of this.entries()) submittedDocumentIds.add(guid);
    this.retryFailedUploads();
  }

  /** Repeats failed uploads when the user submits the form, so that they need not select the files again. */
  private retryFailedUploads() {
    const failedEntries = this.entries().filter(({ failed }) => failed);
    if (!failedEntries.length) return;
    for (const entry of failedEntries) entry.failed = undefined;
    // A new value starts the uploads of all files that are neither uploaded nor marked as failed.
    this.updateValue();
  }

  /** Returns the translation key of an error if a file is rejected or not uploaded yet. */
  protected getFileError(): string | undefined {
    const [rejectedFile] = this.rejectedFiles();
    if (rejectedFile) return REJECTION_ERRORS[rejectedFile.reason];
    const isIncomplete = this.entries().some(({ guid }) => !guid);
    return isIncomplete ? 'forms.notifications.attachment.errorMessageTitle' : undefined;
  }

  /** Removes the files that the field shows, but that are not part of its value. */
  protected removeFilesNotInValue() {
    this.rejectedFiles.set([]);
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

  private get acceptsOnlyOneFile(): boolean {
    return this.props['multiple'] !== true && !!this.props['fileLimit'];
  }

  /** Adds the selected files that the field accepts, and shows why it rejects the others. */
  protected addSelectedFiles(files: File[]) {
    const rejectedFiles: RejectedFile[] = [];
    for (const selectedFile of files) {
      const file = this.renameJpegToJpgIfNeeded(selectedFile);
      const reason = this.getRejectionReason(file);
      if (reason) rejectedFiles.push({ name: file.name, reason });
      else this.addValidFile(file);
    }
    this.rejectedFiles.set(rejectedFiles);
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

  /** Adds a valid file to the field. */
  protected addValidFile(file: File) {
    this.addAndUpload(this.createEntry(file));
  }

  /** Creates the entry of a selected file. Removes its failed upload, if there is one. */
  protected createEntry(file: File): AttachmentEntry {
    this.setEntries(this.entries().filter((entry) => !this.isReplacedFailedUpload(entry, file)));
    const name = getUniqueName(file.name, this.usedNames);
    return { name, guid: '', downloadUrl: '', uploaded: false, file: excludeFromJson(file) };
  }

  private isReplacedFailedUpload({ failed, file }: AttachmentEntry, newFile: File): boolean {
    const isSameFile = file?.name === newFile.name && file.size === newFile.size;
    return !!failed && (this.acceptsOnlyOneFile || isSameFile);
  }

  protected get usedNames(): string[] {
    return this.entries().map(({ name }) => name);
  }

  /** Adds an entry to the value of the field, which starts its upload. */
  protected addAndUpload(entry: AttachmentEntry) {
    const isFull = this.acceptsOnlyOneFile && this.entries().length > 0;
    if (isFull) this.common.showMessageBar(this.translate.instant('forms.validations.maxFileLimit'));
    else this.setEntries([...this.entries(), entry]);
  }

  protected downloadFile(entry: AttachmentEntry) {
    this.common.downloadFile(entry, entry.downloadUrl);
  }

  protected removeFile(removedEntry: AttachmentEntry) {
    this.setEntries(this.entries().filter((entry) => entry !== removedEntry));
    dispatchInputEvent(this.element);
    this.announceRemovedFile(removedEntry.name);
    this.deleteUnusedDocument(removedEntry);
  }

  /** Deletes the document of a removed file in the back office, unless a submitted request may contain it. */
  private deleteUnusedDocument({ file, guid }: AttachmentEntry) {
    // Documents of a stored request have no `file`.
    const isUploadedHere = !!file && !!guid;
    if (!isUploadedHere) return;
    // `prepareFiles()` has added the IDs of all documents that the user has tried to submit.
    const mayBeSubmitted = submittedDocumentIds.has(guid);
    if (mayBeSubmitted) return;
    // An error does no harm, because nothing uses the document.
    this.documents.deleteAttachment(guid).subscribe({ error: () => undefined });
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

  /** Sets the same files again after the state of an upload has changed, so that the form notices the change. */
  private updateValue() {
    this.setEntries([...(this.formControl.value ?? [])]);
  }

  private setEntries(entries: AttachmentEntry[]) {
    this.formControl.setValue(entries);
    this.formControl.markAsDirty();
  }
}

/**
 * Returns the file name, with a number if another file already uses it: "photo (2).jpg". iPhones name all photos alike.
 */
function getUniqueName(fileName: string, usedNames: string[]): string {
  let name = fileName;
  for (let count = 2; usedNames.includes(name); count++) name = addNumberToFileName(fileName, count);
  return name;
}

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
