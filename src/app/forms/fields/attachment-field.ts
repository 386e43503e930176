import { computed, DestroyRef, Directive, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormResetEvent } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, forkJoin, Observable, retry, startWith, switchMap, takeUntil, tap } from 'rxjs';
import { formatUaeDate } from '../../api/core/uae-time';
import { DocumentsClient } from '../../api/documents';
import { DocumentType } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { AppLocationStrategy, HistoryEntry } from '../../common/navigation/app-location-strategy';
import { dispatchInputEvent } from '../../common/navigation/unsaved-forms';
import { LiveAnnouncer } from '../../common/page/live-announcer';
import { withNumber } from '../../device/file-names';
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

/** What the two attachment fields share: they test the chosen files, send them, and list what was sent. */
@Directive()
export abstract class AttachmentField extends FieldType<FieldTypeConfig<FieldProps>> implements OnInit {
  protected readonly common = inject(CommonService);
  protected readonly translate = inject(TranslateService);
  private readonly liveAnnouncer = inject(LiveAnnouncer);
  private readonly documents = inject(DocumentsClient);
  private readonly formService = inject(FormService);
  private readonly dialogs = inject(DialogService);
  private readonly fieldFocus = inject(FieldFocusService);
  private readonly location = inject(AppLocationStrategy);
  private readonly destroyRef = inject(DestroyRef);
  protected readonly element: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly entries = signal<AttachmentEntry[]>([]);
  protected readonly rejectedFiles = signal<RejectedFile[]>([]);
  protected readonly uploadStatus = computed(() => {
    const uploads = this.entries().filter((entry) => entry.file && !entry.failed);
    const state = uploads.some(({ guid }) => !guid) ? 'uploading' : 'uploaded';
    return uploads.length ? this.translate.instant(`forms.notifications.attachment.${state}`) : '';
  });

  ngOnInit() {
    const { formControl, props } = this;
    props.checkUploads = () => {
      if (this.destroyRef.destroyed) return undefined;
      this.retryFailedUploads();
      return this.getSubmitError();
    };
    if (!props.disabled)
      this.loadDocumentType()
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe({ error: () => undefined });
    formControl.valueChanges
      .pipe(startWith(formControl.value), takeUntilDestroyed(this.destroyRef))
      .subscribe((entries: AttachmentEntry[] | null) => this.entries.set(entries ?? []));
    formControl.events
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((event) => event instanceof FormResetEvent && this.discardUnsentFiles());
  }

  /** What was chosen and not sent belongs to what the field held before: to the former row of a list. */
  protected discardUnsentFiles() {
    this.rejectedFiles.set([]);
  }

  /** What keeps the form from being sent: the key of its message. */
  protected getSubmitError(): string | undefined {
    const [rejectedFile] = this.rejectedFiles();
    if (rejectedFile) return REJECTION_ERRORS[rejectedFile.reason];
    const isUploading = this.entries().some(({ guid }) => !guid);
    return isUploading ? 'forms.notifications.attachment.errorMessageTitle' : undefined;
  }

  /** Reads what the department calls these files. Whoever sends one before that is known, or after it was lost, asks again. */
  private loadDocumentType(): Observable<unknown> {
    const { field, props } = this;
    const setDocumentType = (documentTypes: DocumentType[] | null) =>
      this.formService.setFileUploadAttachmentConfigValues([field], [String(field.key)], documentTypes ?? []);
    return this.documents.getDocumentConfiguration(props['entityName']).pipe(tap(setDocumentType));
  }

  protected get descriptionId() {
    return getDescriptionId(this.field);
  }

  /** The caption without the types of files, which tells these files from those of other fields. */
  protected get labelWithoutTypes(): string {
    const { label = '', param = '' } = this.props;
    return label.replace(param, '').trim();
  }

  protected get allowedTypes(): string[] {
    const { acceptedType, accept } = this.props;
    return acceptedType?.length ? acceptedType : accept === true ? ['png'] : DOCUMENT_TYPES;
  }

  protected get isSingleFile(): boolean {
    return this.props['multiple'] !== true && !!this.props['fileLimit'];
  }

  /**
   * Those of the chosen files that may be sent. The others are listed as refused until somebody takes them away; where there
   * is one file only, the next one stands for it.
   */
  protected async acceptFiles(files: File[]): Promise<Set<File>> {
    if (this.isSingleFile) this.rejectedFiles.set([]);
    const acceptsJpgOnly = this.allowedTypes.includes('jpg') && !this.allowedTypes.includes('jpeg');
    const validFiles = (acceptsJpgOnly ? files.map(renameJpegToJpg) : files).filter((file) => {
      if (file.size > MAX_FILE_SIZE) this.rejectFile(file, 'size');
      else if (!this.allowedTypes.includes(getFileExtension(file))) this.rejectFile(file, 'type');
      else return true;
      return false;
    });
    const acceptedFiles = await this.reuseKnownFiles(validFiles);
    // a field that is gone meanwhile sends nothing
    return this.destroyRef.destroyed ? new Promise(() => undefined) : acceptedFiles;
  }

  /** The same content is the same file, whatever it is called: the one that was chosen first stands for it. */
  private async reuseKnownFiles(files: File[]): Promise<Set<File>> {
    const uniqueFiles = new Set<File>();
    for (const file of files) {
      const knownFiles = [...this.selectedEntries.flatMap((entry) => entry.file ?? []), ...uniqueFiles];
      const matches = await Promise.all(knownFiles.map((one) => hasSameContent(one, file)));
      uniqueFiles.add(knownFiles[matches.indexOf(true)] ?? file);
    }
    return uniqueFiles;
  }

  /** All that was chosen and has not been taken away. */
  protected get selectedEntries(): AttachmentEntry[] {
    return this.entries();
  }

  /** The entry of a chosen file, under a name that no other one has. */
  protected createEntry(file: File): AttachmentEntry {
    const otherEntries = this.selectedEntries.filter((entry) => entry.file !== file && !this.isReplaceable(entry));
    const usedNames = otherEntries.map(({ name }) => name);
    return {
      name: getUniqueName(file, usedNames),
      guid: '',
      downloadUrl: '',
      uploaded: false,
      file: excludeFromJson(file),
    };
  }

  protected download(entry: AttachmentEntry) {
    this.common.downloadFile(entry, entry.downloadUrl);
  }

  /** Takes a file out of the field. One that was only added here leaves it once the back office has deleted it. */
  protected async removeEntry(entry: AttachmentEntry) {
    if (this.common.isSending) return;
    const result = this.isDeletable(entry) ? await this.common.send(this.documents.deleteAttachment(entry.guid)) : null;
    if (result === undefined) return void this.dialogs.showError();
    // the entry itself may have been copied since
    this.setEntries(this.entries().filter(({ guid, name }) => guid !== entry.guid || name !== entry.name));
    dispatchInputEvent(this.element);
    this.announceRemoval(entry.name);
  }

  protected removeRejectedFile(file: RejectedFile) {
    this.rejectedFiles.update((files) => files.filter((one) => one !== file));
    this.announceRemoval(file.name);
  }

  /** The button of a row that is taken away takes the focus with it. */
  protected announceRemoval(name: string) {
    this.liveAnnouncer.announce('ariaLabels.fileRemoved', { name });
    this.fieldFocus.getControlElement(this.field)?.focus();
  }

  /** Whether a file was chosen here, and nothing but this field knows of it. */
  private isDeletable({ guid, file }: AttachmentEntry): boolean {
    return !!guid && !!file && !this.props.retainedFiles?.some((one) => one.guid === guid);
  }

  /** Where there is one file only, the next one takes the place of a file that has failed on its way. */
  private isReplaceable({ failed }: AttachmentEntry): boolean {
    return !!failed && this.isSingleFile;
  }

  /** Adds a file and sends it, unless the field has it with the same date. It takes the place of the same one with another. */
  protected addEntry(entry: AttachmentEntry) {
    const entries = this.entries();
    const replacedEntries = entries.filter((one) => one.file === entry.file || this.isReplaceable(one));
    if (replacedEntries.some((one) => !one.failed && formatUaeDate(one.expDate) === formatUaeDate(entry.expDate)))
      return;
    const remainingEntries = entries.filter((one) => !replacedEntries.includes(one));
    if (this.isSingleFile && remainingEntries.length)
      return void this.common.showMessageBar(this.translate.instant('forms.validations.maxFileLimit'));
    // ends what is on its way
    if (replacedEntries.length) this.setEntries(remainingEntries);
    for (const one of replacedEntries.filter((one) => this.isDeletable(one)))
      this.documents.deleteAttachment(one.guid).subscribe({ error: () => undefined });
    this.retryFailedUploads();
    this.setEntries([...this.entries(), entry]);
    this.uploadFile(entry);
  }

  /** What has failed on its way goes once more, with the next file and at the press: nobody has to choose it again. */
  private retryFailedUploads() {
    for (const entry of this.entries().filter(({ failed }) => failed)) {
      this.updateEntry(entry.file!, { failed: undefined });
      this.uploadFile(entry);
    }
  }

  private uploadFile(entry: AttachmentEntry) {
    const { name, expDate, fileSize } = entry;
    const file = entry.file!;
    const { visibleEntry } = this.location;
    const whenRemoved = this.formControl.valueChanges.pipe(
      filter(() => !this.entries().some((one) => one.file === file)),
    );
    forkJoin([defer(() => readAsDataUrl(file)), this.loadDocumentType().pipe(retry(1))])
      .pipe(
        switchMap(([fileContentBase64]) =>
          this.documents.upload(this.props['entityName'], {
            fileName: name,
            expDate,
            description: this.props['documentConfigurationName'] ?? '',
            fileSize,
            source: 'Portal',
            configuration: { documentConfigurationId: this.props['documentConfigurationId'] ?? '' },
            fileContentBase64,
          }),
        ),
        takeUntil(whenRemoved),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe({
        next: (result) =>
          result?.documentId
            ? this.updateEntry(file, { guid: result.documentId, downloadUrl: result.documentUrl ?? '' })
            : this.onUploadError(file, visibleEntry),
        error: () => this.onUploadError(file, visibleEntry),
      });
  }

  /** Whoever has gone on to another page finds the failure with the file when he comes back. */
  private onUploadError(file: File, uploadPage: HistoryEntry) {
    this.updateEntry(file, { failed: true });
    if (this.location.visibleEntry === uploadPage && !this.dialogs.isShowingErrorCause)
      this.common.showMessageBar(this.translate.instant(UPLOAD_ERROR));
  }

  private rejectFile({ name }: File, reason: RejectedFile['reason']) {
    this.rejectedFiles.update((files) => [...files.filter((file) => file.name !== name), { name, reason }]);
  }

  private updateEntry(file: File, changes: Partial<AttachmentEntry>) {
    this.setEntries(this.entries().map((entry) => (entry.file === file ? { ...entry, ...changes } : entry)));
  }

  private setEntries(entries: AttachmentEntry[]) {
    this.formControl.setValue(entries);
    this.formControl.markAsDirty();
  }
}

/** The name under which a file is sent. Of two files with one name the second gets a number. */
function getUniqueName(file: File, usedNames: string[]): string {
  let { name } = file;
  for (let count = 2; usedNames.includes(name); count++) name = withNumber(file.name, count);
  return name;
}

/** Phones give all photos one name, and each copy of a file a new time. A file that is gone holds nothing. */
const hasSameContent = async (one: File, other: File): Promise<boolean> => {
  if (one.size !== other.size) return false;
  const contents = [one, other].map(async (file) => (await readAsDataUrl(file)).split(',')[1]);
  return Promise.all(contents).then(
    ([first, second]) => first === second,
    () => false,
  );
};

const getFileExtension = ({ name }: File) => name.split('.').pop()!.toLowerCase();

/** Photos of iPhones end in "jpeg". */
const renameJpegToJpg = (file: File) =>
  getFileExtension(file) === 'jpeg' ? new File([file], file.name.replace(/jpeg$/i, 'jpg'), file) : file;

/** The entries of a form are copied with their files, but no request writes one. */
const excludeFromJson = (file: File) => Object.assign(file, { toJSON: () => undefined });

/** The whole file as a data URL. */
const readAsDataUrl = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
