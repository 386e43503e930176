import { afterNextRender, Component, inject, Injector, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FormlyForm } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { FormDefinition } from '../form-definition';
import { AttachmentEntry } from '../form.service';
import { watchTranslation } from '../translate.extension';
import { AttachmentField } from './attachment-field';
import { AttachmentListComponent } from './attachment-list.component';
import { FileChooserComponent } from './file-chooser.component';

/** A chosen file, and the form in which its date is given. */
interface UndatedFile {
  entry: AttachmentEntry;
  form: FormGroup;
  fields: FormDefinition;
}

/** Attachments with an expiry date each: the user chooses files, gives their dates and then sends them. */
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
        [types]="allowedTypes"
        (filesSelected)="onFilesSelected($event)"
      />
    }
    @for (item of undatedFiles(); track item) {
      <div class="velmo-file" [class.velmo-invalid]="!hasValidDate(item)">
        <div class="velmo-grow">
          <bdi>{{ item.entry.name }}</bdi>
          <span class="velmo-state">{{ 'forms.labels.expiryDate' | translate }}</span>
          <formly-form
            [form]="item.form"
            [fields]="item.fields"
            [model]="item.entry"
            (modelChange)="undatedFiles.set([...undatedFiles()])"
          />
        </div>
        <ion-button
          fill="clear"
          [attr.aria-label]="
            ('forms.buttons.delete.title' | translate) + ' ' + item.entry.name + ' – ' + labelWithoutTypes
          "
          (click)="removeUndated(item)"
        >
          <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
        </ion-button>
      </div>
    }
    @if (undatedFiles().length) {
      @if (undatedFiles().some(hasValidDate)) {
        <p class="velmo-notice" role="status">
          <ion-icon name="alert-circle-outline" aria-hidden="true" />
          {{ 'forms.labels.uploadFile' | translate }}
        </p>
      }
      <ion-button
        expand="block"
        fill="outline"
        [attr.aria-label]="('forms.buttons.upload.label' | translate) + ' ' + props.label"
        (click)="uploadDatedFiles()"
      >
        {{ 'forms.buttons.upload.label' | translate }}
      </ion-button>
    }
    <app-attachment-list
      [files]="entries()"
      [fieldLabel]="labelWithoutTypes"
      [rejectedFiles]="rejectedFiles()"
      [allowedTypes]="allowedTypes.join(',')"
      [disabled]="!!props.disabled"
      [status]="uploadStatus()"
      (download)="download($event)"
      (remove)="removeEntry($event)"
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

  protected readonly undatedFiles = signal<UndatedFile[]>([]);

  protected override get selectedEntries() {
    return [...super.selectedEntries, ...this.undatedFiles().map(({ entry }) => entry)];
  }

  protected override getSubmitError() {
    return this.undatedFiles().length ? 'forms.labels.uploadFile' : super.getSubmitError();
  }

  protected override discardUnsentFiles() {
    super.discardUnsentFiles();
    this.undatedFiles.set([]);
  }

  protected async onFilesSelected(files: File[]) {
    const acceptedFiles = await this.acceptFiles(files);
    for (const { entry } of this.undatedFiles()) acceptedFiles.delete(entry.file!);
    for (const file of acceptedFiles) {
      const undatedFile = this.createUndatedFile(this.createEntry(file));
      this.undatedFiles.update((undatedFiles) => [...undatedFiles, undatedFile]);
    }
    afterNextRender(() => this.findInvalidDate()?.focus(), { injector: this.injector });
  }

  private createUndatedFile(entry: AttachmentEntry): UndatedFile {
    const toLabel = (date: string) => `${date} ${entry.name} – ${this.labelWithoutTypes}`;
    const label = watchTranslation(this.translate, 'forms.labels.expiryDate').pipe(map(toLabel));
    const props = { hideLabel: true, requiredInRow: true };
    const date = { type: 'calendar', key: 'expDate', props, expressions: { 'props.label': label } };
    return { entry, form: new FormGroup({}), fields: [date] };
  }

  protected readonly hasValidDate = ({ entry, form }: UndatedFile) => !!entry.expDate && form.valid;

  protected removeUndated(item: UndatedFile) {
    this.undatedFiles.update((undatedFiles) => undatedFiles.filter((one) => one !== item));
    this.announceRemoval(item.entry.name);
  }

  /** Sends the chosen files once all of them have their dates. */
  protected uploadDatedFiles() {
    const undatedFiles = this.undatedFiles();
    if (!undatedFiles.every(this.hasValidDate)) return this.findInvalidDate()?.focus();
    this.undatedFiles.set([]);
    for (const { entry } of undatedFiles) this.addEntry({ ...entry, fileSize: formatFileSize(entry.file!.size) });
  }

  private findInvalidDate() {
    return this.element.querySelector<HTMLElement>('.velmo-invalid :is(input, button)');
  }
}

/** A size as people read it: "500 Bytes", "1.5 KB". */
export function formatFileSize(bytes: number): string {
  if (!bytes) return 'n/a';
  const unitIndex = Math.floor(Math.log(bytes) / Math.log(1024));
  return unitIndex
    ? `${(bytes / 1024 ** unitIndex).toFixed(1)} ${['KB', 'MB', 'GB', 'TB'][unitIndex - 1]}`
    : `${bytes} Bytes`;
}
