import { afterNextRender, Component, inject, Injector, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FormlyForm } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { FormDefinition, FormField } from '../form-definition';
import { AttachmentEntry } from '../form.service';
import { watchTranslation } from '../translate.extension';
import { AttachmentField } from './attachment-field';
import { AttachmentListComponent } from './attachment-list.component';
import { FileChooserComponent } from './file-chooser.component';

/** A selected file that is not uploaded yet, and the form for its expiry date. */
interface PendingFile {
  entry: AttachmentEntry;
  form: FormGroup;
  fields: FormDefinition;
}

/** Form field for attachments with expiry dates. The user selects files, enters their dates and then uploads them. */
@Component({
  selector: 'app-file-date-field',
  imports: [AttachmentListComponent, FileChooserComponent, FormlyForm, IonButton, IonIcon, TranslatePipe],
  template: `
    @if (!props.disabled) {
      <app-file-chooser
        [id]="id"
        [label]="'forms.buttons.chooseFile.label' | translate"
        [fieldLabel]="props.label ?? ''"
        [describedBy]="descriptionId"
        [types]="allowedFileTypes"
        (filesSelected)="addFilesAndFocusDate($event)"
      />
    }
    @for (item of pendingFiles(); track item) {
      <div class="velmo-file" [class.velmo-invalid]="!hasValidDate(item)">
        <div class="velmo-grow">
          <bdi>{{ item.entry.name }}</bdi>
          <span class="velmo-state">{{ 'forms.labels.expiryDate' | translate }}</span>
          <formly-form
            [form]="item.form"
            [fields]="item.fields"
            [model]="item.entry"
            (modelChange)="pendingFiles.set([...pendingFiles()])"
          />
        </div>
        <ion-button
          fill="clear"
          [attr.aria-label]="
            ('forms.buttons.delete.title' | translate) + ' ' + item.entry.name + ' – ' + labelWithoutFileTypes
          "
          (click)="removePendingFile(item)"
        >
          <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
        </ion-button>
      </div>
    }
    @if (pendingFiles().length) {
      @if (pendingFiles().some(hasValidDate)) {
        <p class="velmo-notice" role="status">
          <ion-icon name="alert-circle-outline" aria-hidden="true" />
          {{ 'forms.labels.uploadFile' | translate }}
        </p>
      }
      <ion-button
        expand="block"
        fill="outline"
        [attr.aria-label]="('forms.buttons.upload.label' | translate) + ' ' + props.label"
        (click)="uploadPendingFiles()"
      >
        {{ 'forms.buttons.upload.label' | translate }}
      </ion-button>
    }
    <app-attachment-list
      [files]="entries()"
      [fieldLabel]="labelWithoutFileTypes"
      [rejectedFiles]="rejectedFiles()"
      [allowedFileTypes]="allowedFileTypes.join(',')"
      [disabled]="!!props.disabled"
      [status]="uploadStatus()"
      (download)="downloadFile($event)"
      (remove)="removeFile($event)"
      (dismiss)="removeRejectedFile($event)"
    />
  `,
  styles: `
    .velmo-state {
      margin-block: var(--velmo-space-1);
    }
    .velmo-notice,
    .velmo-file + ion-button {
      margin-block: var(--velmo-space-2);
    }
  `,
})
export class FileDateFieldComponent extends AttachmentField {
  private readonly injector = inject(Injector);

  protected readonly pendingFiles = signal<PendingFile[]>([]);

  protected override get usedNames() {
    return [...super.usedNames, ...this.pendingFiles().map(({ entry }) => entry.name)];
  }

  protected override getFileError() {
    return this.pendingFiles().length ? 'forms.labels.uploadFile' : super.getFileError();
  }

  protected override removeFilesNotInValue() {
    super.removeFilesNotInValue();
    this.pendingFiles.set([]);
  }

  protected addFilesAndFocusDate(files: File[]) {
    this.addSelectedFiles(files);
    afterNextRender(() => this.focusInvalidDate(), { injector: this.injector });
  }

  /** Asks for the expiry date of a file before its upload. */
  protected override addValidFile(file: File) {
    const pendingFile = this.createExpiryDateForm(this.createEntry(file));
    this.pendingFiles.update((pendingFiles) => [...pendingFiles, pendingFile]);
  }

  /**
   * Creates the form for the expiry date of a selected file. Its label is invisible in the form, but screen readers
   * announce it, and it is the title of the date picker.
   */
  private createExpiryDateForm(entry: AttachmentEntry): PendingFile {
    const label = watchTranslation(this.translate, 'forms.labels.expiryDate').pipe(
      map((expiryDate) => `${expiryDate} ${entry.name} – ${this.labelWithoutFileTypes}`),
    );
    const dateField: FormField = {
      type: 'calendar',
      key: 'expDate',
      // `requiredInRow` only shows the date as required, without a validator. `hasValidDate()` rejects an empty date.
      props: { hideLabel: true, requiredInRow: true },
      expressions: { 'props.label': label },
    };
    return { entry, form: new FormGroup({}), fields: [dateField] };
  }

  protected readonly hasValidDate = ({ entry, form }: PendingFile) => !!entry.expDate && form.valid;

  protected removePendingFile(removedFile: PendingFile) {
    this.pendingFiles.update((pendingFiles) => pendingFiles.filter((pendingFile) => pendingFile !== removedFile));
    this.announceRemovedFile(removedFile.entry.name);
  }

  /** Uploads the selected files if each has a valid expiry date. Otherwise focuses the first invalid date. */
  protected uploadPendingFiles() {
    const files = this.pendingFiles();
    const canUpload = files.every(this.hasValidDate);
    if (!canUpload) {
      this.focusInvalidDate();
      return;
    }
    this.pendingFiles.set([]);
    for (const { entry } of files) this.addAndUpload({ ...entry, fileSize: formatFileSize(entry.file!.size) });
  }

  private focusInvalidDate() {
    this.element.querySelector<HTMLElement>('.velmo-invalid :is(input, button)')?.focus();
  }
}

/** Formats a file size with its unit, such as "500 Bytes" or "1.5 KB". */
export function formatFileSize(bytes: number): string {
  if (!bytes) return 'n/a';
  if (bytes < 1024) return `${bytes} Bytes`;
  const kilobytes = bytes / 1024;
  return kilobytes < 1024 ? `${kilobytes.toFixed(1)} KB` : `${(kilobytes / 1024).toFixed(1)} MB`;
}
