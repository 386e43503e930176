import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { settings } from '../../settings';
import { AttachmentField } from './attachment-field';
import { AttachmentListComponent } from './attachment-list.component';
import { FileChooserComponent } from './file-chooser.component';

/** Form field for attachments without an expiry date. Selected files are uploaded at once. */
@Component({
  selector: 'app-file-field',
  imports: [AttachmentListComponent, FileChooserComponent, IonButton, TranslatePipe],
  template: `
    @if (props['downloadLink']) {
      <p class="hint">{{ 'forms.labels.downloadTarnoFile' | translate }}</p>
      <ion-button fill="clear" (click)="downloadTarnoFile()">{{
        'forms.buttons.download.label' | translate
      }}</ion-button>
    }
    @if (!props.disabled) {
      <app-file-chooser
        [id]="id"
        [label]="'forms.buttons.uploadFile.label' | translate"
        [fieldLabel]="props.label ?? ''"
        [describedBy]="descriptionId"
        [types]="allowedFileTypes"
        (filesSelected)="addSelectedFiles($event)"
      />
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
})
export class FileFieldComponent extends AttachmentField {
  protected downloadTarnoFile() {
    const url = `${settings.defaultApiRoot}/documents/${settings.tentTemplateDocument}/media/image`;
    this.common.downloadFile({ fileName: 'IFTAR TENT FORM 1.pdf' }, url);
  }
}
