import { computed, DestroyRef, Directive, ElementRef, inject, OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormResetEvent } from '@angular/forms';
import { FieldType, FieldTypeConfig } from '@ngx-formly/core';
import { TranslateService } from '@ngx-translate/core';
import { defer, filter, forkJoin, Observable, retry, startWith, switchMap, takeUntil, tap } from 'rxjs';
import { dateText } from '../../api/core/clock';
import { DocumentsClient } from '../../api/documents';
import { DocumentType } from '../../api/shared';
import { CommonService } from '../../common/common.service';
import { DialogService } from '../../common/dialog/dialog.service';
import { AppLocation, Place } from '../../common/navigation/app-location';
import { tellEntry } from '../../common/navigation/begun-forms';
import { Announcer } from '../../common/page/announcer';
import { numbered } from '../../device/file-names';
import { DOCUMENTS, FieldProps } from '../definition';
import { AttachmentEntry, FormService } from '../form.service';
import { GuideService } from '../guide.service';
import { descriptionId } from './field-control.directives';

const MEGABYTE = 1024 * 1024;
const LARGEST_FILE = 4 * MEGABYTE;

const FAILED = 'forms.validations.attachmentsTakesTime';
const REASONS = {
  type: 'forms.validations.invalidFileType',
  size: 'forms.validations.invalidFileSize',
};

export interface RefusedFile {
  name: string;
  reason: keyof typeof REASONS;
}

/** What the two attachment fields share: they test the chosen files, send them, and list what was sent. */
@Directive()
export abstract class AttachmentField extends FieldType<FieldTypeConfig<FieldProps>> implements OnInit {
  protected readonly common = inject(CommonService);
  protected readonly translate = inject(TranslateService);
  private readonly announcer = inject(Announcer);
  private readonly documents = inject(DocumentsClient);
  private readonly forms = inject(FormService);
  private readonly dialogs = inject(DialogService);
  private readonly guide = inject(GuideService);
  private readonly location = inject(AppLocation);
  private readonly destroyed = inject(DestroyRef);
  protected readonly element: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly entries = signal<AttachmentEntry[]>([]);
  protected readonly refused = signal<RefusedFile[]>([]);
  protected readonly news = computed(() => {
    const sent = this.entries().filter((entry) => entry.file && !entry.failed);
    const state = sent.some(({ guid }) => !guid) ? 'uploading' : 'uploaded';
    return sent.length ? this.translate.instant(`forms.notifications.attachment.${state}`) : '';
  });

  ngOnInit() {
    const { formControl, props } = this;
    props.waits = () => {
      if (this.destroyed.destroyed) return undefined;
      this.sendAgain();
      return this.objection();
    };
    if (!props.disabled)
      this.readKind()
        .pipe(takeUntilDestroyed(this.destroyed))
        .subscribe({ error: () => undefined });
    formControl.valueChanges
      .pipe(startWith(formControl.value), takeUntilDestroyed(this.destroyed))
      .subscribe((entries: AttachmentEntry[] | null) => this.entries.set(entries ?? []));
    formControl.events
      .pipe(takeUntilDestroyed(this.destroyed))
      .subscribe((event) => event instanceof FormResetEvent && this.forget());
  }

  /** What was chosen and not sent belongs to what the field held before: to the former row of a list. */
  protected forget() {
    this.refused.set([]);
  }

  /** What keeps the form from being sent: the key of its message. */
  protected objection(): string | undefined {
    const [refused] = this.refused();
    if (refused) return REASONS[refused.reason];
    const isUnderWay = this.entries().some(({ guid }) => !guid);
    return isUnderWay ? 'forms.notifications.attachment.errorMessageTitle' : undefined;
  }

  /** Reads what the department calls these files. Whoever sends one before that is known, or after it was lost, asks again. */
  private readKind(): Observable<unknown> {
    const { field, props } = this;
    const name = (kinds: DocumentType[] | null) =>
      this.forms.setFileUploadAttachmentConfigValues([field], [String(field.key)], kinds ?? []);
    return this.documents.getDocumentConfiguration(props['entityName']).pipe(tap(name));
  }

  protected get description() {
    return descriptionId(this.field);
  }

  /** The caption without the types of files, which tells these files from those of other fields. */
  protected get caption(): string {
    const { label = '', param = '' } = this.props;
    return label.replace(param, '').trim();
  }

  protected get allowed(): string[] {
    const { acceptedType, accept } = this.props;
    return acceptedType?.length ? acceptedType : accept === true ? ['png'] : DOCUMENTS;
  }

  protected get takesOne(): boolean {
    return this.props['multiple'] !== true && !!this.props['fileLimit'];
  }

  /**
   * Those of the chosen files that may be sent. The others are listed as refused until somebody takes them away; where there
   * is one file only, the next one stands for it.
   */
  protected async sift(files: File[]): Promise<Set<File>> {
    if (this.takesOne) this.refused.set([]);
    const takesJpgOnly = this.allowed.includes('jpg') && !this.allowed.includes('jpeg');
    const taken = (takesJpgOnly ? files.map(jpegAsJpg) : files).filter((file) => {
      if (file.size > LARGEST_FILE) this.refuse(file, 'size');
      else if (!this.allowed.includes(typeOf(file))) this.refuse(file, 'type');
      else return true;
      return false;
    });
    const recognised = await this.recognise(taken);
    // a field that is gone meanwhile sends nothing
    return this.destroyed.destroyed ? new Promise(() => undefined) : recognised;
  }

  /** The same content is the same file, whatever it is called: the one that was chosen first stands for it. */
  private async recognise(files: File[]): Promise<Set<File>> {
    const recognised = new Set<File>();
    for (const file of files) {
      const others = [...this.chosen.flatMap((entry) => entry.file ?? []), ...recognised];
      const same = await Promise.all(others.map((one) => holdsTheSame(one, file)));
      recognised.add(others[same.indexOf(true)] ?? file);
    }
    return recognised;
  }

  /** All that was chosen and has not been taken away. */
  protected get chosen(): AttachmentEntry[] {
    return this.entries();
  }

  /** The entry of a chosen file, under a name that no other one has. */
  protected entryOf(file: File): AttachmentEntry {
    const others = this.chosen.filter((entry) => entry.file !== file && !this.givesWay(entry));
    const taken = others.map(({ name }) => name);
    return { name: freeName(file, taken), guid: '', downloadUrl: '', uploaded: false, file: unwritten(file) };
  }

  protected download(entry: AttachmentEntry) {
    this.common.downloadFile(entry, entry.downloadUrl);
  }

  /** Takes a file out of the field. One that was only added here leaves it once the back office has deleted it. */
  protected async remove(entry: AttachmentEntry) {
    if (this.common.isSending) return;
    const answer = this.isOwn(entry) ? await this.common.send(this.documents.deleteAttachment(entry.guid)) : null;
    if (answer === undefined) return void this.dialogs.error();
    // the entry itself may have been copied since
    this.write(this.entries().filter(({ guid, name }) => guid !== entry.guid || name !== entry.name));
    tellEntry(this.element);
    this.tellRemoved(entry.name);
  }

  protected dismiss(file: RefusedFile) {
    this.refused.update((refused) => refused.filter((one) => one !== file));
    this.tellRemoved(file.name);
  }

  /** The button of a row that is taken away takes the focus with it. */
  protected tellRemoved(name: string) {
    this.announcer.say('ariaLabels.fileRemoved', { name });
    this.guide.controlOf(this.field)?.focus();
  }

  /** Whether a file was chosen here, and nothing but this field knows of it. */
  private isOwn({ guid, file }: AttachmentEntry): boolean {
    return !!guid && !!file && !this.props.kept?.some((one) => one.guid === guid);
  }

  /** Where there is one file only, the next one takes the place of a file that has failed on its way. */
  private givesWay({ failed }: AttachmentEntry): boolean {
    return !!failed && this.takesOne;
  }

  /** Adds a file and sends it, unless the field has it with the same date. It takes the place of the same one with another. */
  protected add(entry: AttachmentEntry) {
    const entries = this.entries();
    const former = entries.filter((one) => one.file === entry.file || this.givesWay(one));
    if (former.some((one) => !one.failed && dateText(one.expDate) === dateText(entry.expDate))) return;
    const others = entries.filter((one) => !former.includes(one));
    if (this.takesOne && others.length)
      return void this.common.showMessageBar(this.translate.instant('forms.validations.maxFileLimit'));
    // ends what is on its way
    if (former.length) this.write(others);
    for (const one of former.filter((one) => this.isOwn(one)))
      this.documents.deleteAttachment(one.guid).subscribe({ error: () => undefined });
    this.sendAgain();
    this.write([...this.entries(), entry]);
    this.send(entry);
  }

  /** What has failed on its way goes once more, with the next file and at the press: nobody has to choose it again. */
  private sendAgain() {
    for (const entry of this.entries().filter(({ failed }) => failed)) {
      this.change(entry.file!, { failed: undefined });
      this.send(entry);
    }
  }

  private send(entry: AttachmentEntry) {
    const { name, expDate, fileSize } = entry;
    const file = entry.file!;
    const { shown } = this.location;
    const removed = this.formControl.valueChanges.pipe(filter(() => !this.entries().some((one) => one.file === file)));
    forkJoin([defer(() => dataUrl(file)), this.readKind().pipe(retry(1))])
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
        takeUntil(removed),
        takeUntilDestroyed(this.destroyed),
      )
      .subscribe({
        next: (result) =>
          result?.documentId
            ? this.change(file, { guid: result.documentId, downloadUrl: result.documentUrl ?? '' })
            : this.fail(file, shown),
        error: () => this.fail(file, shown),
      });
  }

  /** Whoever has gone on to another page finds the failure with the file when he comes back. */
  private fail(file: File, page: Place) {
    this.change(file, { failed: true });
    if (this.location.shown === page && !this.dialogs.explains)
      this.common.showMessageBar(this.translate.instant(FAILED));
  }

  private refuse({ name }: File, reason: RefusedFile['reason']) {
    this.refused.update((refused) => [...refused.filter((file) => file.name !== name), { name, reason }]);
  }

  private change(file: File, news: Partial<AttachmentEntry>) {
    this.write(this.entries().map((entry) => (entry.file === file ? { ...entry, ...news } : entry)));
  }

  private write(entries: AttachmentEntry[]) {
    this.formControl.setValue(entries);
    this.formControl.markAsDirty();
  }
}

/** The name under which a file is sent. Of two files with one name the second gets a number. */
function freeName(file: File, taken: string[]): string {
  let { name } = file;
  for (let count = 2; taken.includes(name); count++) name = numbered(file.name, count);
  return name;
}

/** Phones give all photos one name, and each copy of a file a new time. A file that is gone holds nothing. */
const holdsTheSame = async (one: File, other: File): Promise<boolean> => {
  if (one.size !== other.size) return false;
  const contents = [one, other].map(async (file) => (await dataUrl(file)).split(',')[1]);
  return Promise.all(contents).then(
    ([first, second]) => first === second,
    () => false,
  );
};

const typeOf = ({ name }: File) => name.split('.').pop()!.toLowerCase();

/** Photos of iPhones end in "jpeg". */
const jpegAsJpg = (file: File) =>
  typeOf(file) === 'jpeg' ? new File([file], file.name.replace(/jpeg$/i, 'jpg'), file) : file;

/** The entries of a form are copied with their files, but no request writes one. */
const unwritten = (file: File) => Object.assign(file, { toJSON: () => undefined });

/** The whole file as a data URL. */
const dataUrl = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
