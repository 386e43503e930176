/*
 * Renders one row per attachment and one alert row per rejected file, and reports button clicks to
 * the parent. The component holds no state: `guid`, `failed` and `expDate` of an entry decide its
 * icon, its text and its buttons, while `disabled` and `hasFailures` decide who gets a delete
 * button. It never changes the lists itself, so a row goes away only when the parent passes a list
 * without that file.
 */
import { Component, computed, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { formatUaeDate, toUaeNoon } from '../../api/core/uae-time';
import { AttachmentEntry } from '../form.service';
import type { RejectedFile } from './attachment-field';

/**
 * List of the files in an attachment field with their status: uploaded, uploading, failed or rejected. An expired
 * document is marked like a failed upload.
 */
@Component({
  selector: 'app-attachment-list',
  imports: [IonButton, IonIcon, IonSpinner, TranslatePipe],
  template: `
    <p class="velmo-unseen" role="status">{{ status() }}</p>
    @for (file of files(); track file) {
      @let name = file.name + ' – ' + fieldLabel();
      @let isLost = file.failed || shouldMarkAsExpired(file);
      <div class="velmo-file" [class.is-failed]="isLost" [attr.aria-busy]="!file.guid && !file.failed">
        @if (isLost) {
          <ion-icon name="alert-circle" aria-hidden="true" />
        } @else if (file.guid) {
          <ion-icon name="checkmark-circle" aria-hidden="true" />
        } @else {
          <ion-spinner name="crescent" aria-hidden="true" />
        }
        <span class="velmo-grow">
          <bdi>{{ file.name }}</bdi>
          @if (file.failed) {
            <span class="velmo-state">{{ 'forms.validations.attachmentsTakesTime' | translate }}</span>
          } @else if (file.expDate) {
            <span class="velmo-state">
              {{ 'forms.labels.expiryDate' | translate }}: <bdi dir="ltr">{{ formatUaeDate(file.expDate) }}</bdi>
            </span>
          }
        </span>
        @if (file.guid) {
          <ion-button
            fill="clear"
            [attr.aria-label]="('forms.buttons.donwloadPdf.title' | translate) + ' ' + name"
            (click)="download.emit(file)"
          >
            <ion-icon slot="icon-only" name="download-outline" aria-hidden="true" />
          </ion-button>
        }
        @if (hasFailures() || (file.guid && !disabled())) {
          <ion-button
            fill="clear"
            [attr.aria-label]="('forms.buttons.delete.title' | translate) + ' ' + name"
            (click)="remove.emit(file)"
          >
            <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
          </ion-button>
        }
      </div>
    }
    @for (file of rejectedFiles(); track file) {
      @let name = file.name + ' – ' + fieldLabel();
      <div class="velmo-file is-failed" role="alert">
        <ion-icon name="alert-circle" aria-hidden="true" />
        <span class="velmo-grow">
          <bdi>{{ file.name }}</bdi>
          @if (file.reason === 'type') {
            <span class="velmo-state">{{ 'forms.validations.invalidFileType' | translate }}</span>
            <span class="velmo-state">
              {{ 'forms.validations.allowedFilesYouCanUpload' | translate }} <bdi>{{ allowedFileTypes() }}</bdi>
            </span>
          } @else {
            <span class="velmo-state">{{ 'forms.validations.invalidFileSize' | translate }}</span>
            <span class="velmo-state">
              {{ 'forms.validations.maxAttachmentSize' | translate }} <bdi dir="ltr">4 MB</bdi>
            </span>
          }
        </span>
        <ion-button
          fill="clear"
          [attr.aria-label]="('identity.close.title' | translate) + ' ' + name"
          (click)="dismiss.emit(file)"
        >
          <ion-icon slot="icon-only" name="close-outline" aria-hidden="true" />
        </ion-button>
      </div>
    }
  `,
})
export class AttachmentListComponent {
  /**
   * A template reaches only members of its class, so the imported function is exposed here.
   */
  protected readonly formatUaeDate = formatUaeDate;

  /**
   * An entry with neither `guid` nor `failed` counts as uploading: it shows the spinner and is
   * marked as busy. Rows are tracked by object identity, so an entry replaced by a copy gets a new
   * row.
   */
  readonly files = input.required<AttachmentEntry[]>();
  /**
   * Label of the attachment field. Each button needs it in its accessible name, because phones give all photos the same
   * file name.
   */
  readonly fieldLabel = input.required<string>();
  /**
   * The reason "type" leads to the message with the accepted extensions, and any other reason to
   * the one about the size limit.
   */
  readonly rejectedFiles = input<RejectedFile[]>([]);
  /** Accepted file extensions as text, such as "pdf,png". Part of the error message of a rejected file. */
  readonly allowedFileTypes = input('');
  /**
   * Takes away the delete button of uploaded files, unless some entry has failed, and switches off
   * the expiry marks. Downloads stay possible.
   */
  readonly disabled = input.required<boolean>();
  /** Upload status that screen readers announce. */
  readonly status = input('');
  /**
   * Emitted only for entries that have a `guid`.
   */
  readonly download = output<AttachmentEntry>();
  /**
   * Can also emit an entry without a `guid`: as soon as one entry has failed, every row gets the
   * delete button, even one that is still uploading. The handler must cope with that.
   */
  readonly remove = output<AttachmentEntry>();
  /**
   * Emits the same object that came in with `rejectedFiles`, so the parent can find it by
   * identity.
   */
  readonly dismiss = output<RejectedFile>();

  /**
   * Whether to mark a document as expired. Read-only fields mark none, because the user cannot replace the document.
   */
  protected shouldMarkAsExpired({ expDate }: AttachmentEntry) {
    // Both dates pass through the same function before they are compared as numbers, so the time
    // of day should not matter. The comparison is strict: a document that expires today is not
    // marked yet, one that expired yesterday is.
    return !this.disabled() && +toUaeNoon(expDate ?? '') < +toUaeNoon(new Date());
  }

  /**
   * Computed anew only when `files` receives another array. Setting `failed` on an entry in place
   * changes its row at the next check, but not this value.
   */
  protected readonly hasFailures = computed(() => this.files().some(({ failed }) => failed));
}
