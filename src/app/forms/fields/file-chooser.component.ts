import { Component, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { dispatchInputEvent } from '../../common/navigation/drafts';

/** Button that opens the file dialog of the browser. The user can also drop files on it. */
@Component({
  selector: 'app-file-chooser',
  imports: [IonIcon],
  template: `
    <button
      type="button"
      [attr.aria-label]="label() + ' ' + fieldLabel()"
      [attr.aria-describedby]="describedBy()"
      [class.is-aim]="isDragOver()"
      (click)="fileInput.click()"
      (dragover)="allowFileDrop($event)"
      (dragleave)="isDragOver.set(false)"
      (drop)="selectDroppedFiles($event, fileInput)"
    >
      <ion-icon name="attach-outline" aria-hidden="true" />
      {{ label() }}
    </button>
    <input
      #fileInput
      type="file"
      [accept]="'.' + types().join(',.')"
      multiple
      hidden
      (change)="emitSelectedFiles(fileInput)"
    />
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: var(--velmo-space-2);
      width: 100%;
      min-height: var(--velmo-touch);
      padding: var(--velmo-space-2) var(--velmo-space-4);
      border: 1px solid var(--velmo-field-line);
      border-radius: var(--velmo-radius-sm);
      background: none;
      color: var(--velmo-link);
      font: inherit;
      font-weight: var(--velmo-bold);
      line-height: var(--velmo-leading-tight);
    }
    .is-aim {
      border-color: currentColor;
      background: var(--velmo-tint);
    }
    ion-icon {
      font-size: 22px;
    }
  `,
})
export class FileChooserComponent {
  readonly label = input.required<string>();
  /**
   * Label of the attachment field. It is part of the accessible name of the button, because a page can have several of
   * these buttons.
   */
  readonly fieldLabel = input.required<string>();
  readonly describedBy = input.required<string | null>();
  /** The accepted file extensions. Phones offer the camera if images are accepted. */
  readonly types = input.required<string[]>();
  readonly filesSelected = output<File[]>();
  /** Whether the user drags files over the button. */
  protected readonly isDragOver = signal(false);

  protected allowFileDrop(event: DragEvent) {
    if (!event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    this.isDragOver.set(true);
  }

  /** Passes dropped files to the file input, and dispatches the events that the browser fires for selected files. */
  protected selectDroppedFiles(event: DragEvent, fileInput: HTMLInputElement) {
    this.isDragOver.set(false);
    if (!event.dataTransfer?.files.length) return;
    event.preventDefault();
    fileInput.files = event.dataTransfer.files;
    dispatchInputEvent(fileInput);
    fileInput.dispatchEvent(new Event('change'));
  }

  protected emitSelectedFiles(fileInput: HTMLInputElement) {
    const files = [...(fileInput.files ?? [])];
    // Without a reset, the browser sends no event if the user selects the same file again.
    fileInput.value = '';
    this.filesSelected.emit(files);
  }
}
