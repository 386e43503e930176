import { Component } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe } from '@ngx-translate/core';
import { settings } from '../../settings';
import { AttachmentField } from './attachment-field';
import { AttachmentListComponent } from './attachment-list.component';
import { FileChooserComponent } from './file-chooser.component';

/** Attachments that are sent as soon as they are chosen. */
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
        [text]="'forms.buttons.uploadFile.label' | translate"
        [of]="props.label ?? ''"
        [describedBy]="description"
        [types]="allowed"
        (chosen)="choose($event)"
      />
    }
    <app-attachment-list
      [files]="entries()"
      [of]="caption"
      [refused]="refused()"
      [allowed]="allowed.join(',')"
      [locked]="!!props.disabled"
      [news]="news()"
      (download)="download($event)"
      (remove)="remove($event)"
      (dismiss)="dismiss($event)"
    />
  `,
})
export class FileFieldComponent extends AttachmentField {
  protected async choose(files: File[]) {
    for (const file of await this.sift(files)) this.add(this.entryOf(file));
  }

  protected downloadTarnoFile() {
    const url = `${settings.defaultApiRoot}/documents/${settings.tentTemplateDocument}/media/image`;
    this.common.downloadFile({ fileName: 'IFTAR TENT FORM 1.pdf' }, url);
  }
}
