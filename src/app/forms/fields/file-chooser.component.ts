import { Component, input, output, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';

/** A button that lets the user choose files, several at once, or drop them on it. */
@Component({
  selector: 'app-file-chooser',
  imports: [IonIcon],
  template: `
    <button
      type="button"
      [attr.aria-label]="label() + ' ' + fieldLabel()"
      [attr.aria-describedby]="describedBy()"
      [class.is-aim]="isDragOver()"
      (click)="chooser.click()"
      (dragover)="onDragOver($event)"
      (dragleave)="isDragOver.set(false)"
      (drop)="onDrop($event, chooser)"
    >
      <ion-icon name="attach-outline" aria-hidden="true" />
      {{ label() }}
    </button>
    <input
      #chooser
      type="file"
      [accept]="'.' + types().join(',.')"
      multiple
      hidden
      (change)="onFilesSelected(chooser)"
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
  /** The caption of the field, which tells this button from those of other fields. */
  readonly fieldLabel = input.required<string>();
  readonly describedBy = input.required<string | null>();
  /** The kinds of files that may be chosen; a phone offers its camera where pictures are among them. */
  readonly types = input.required<string[]>();
  readonly filesSelected = output<File[]>();
  /** Somebody holds files over it. */
  protected readonly isDragOver = signal(false);

  protected onDragOver(event: DragEvent) {
    if (!event.dataTransfer?.types.includes('Files')) return;
    event.preventDefault();
    this.isDragOver.set(true);
  }

  /** Dropped files go the way of chosen ones, on which the form listens, too. */
  protected onDrop(event: DragEvent, chooser: HTMLInputElement) {
    this.isDragOver.set(false);
    if (!event.dataTransfer?.files.length) return;
    event.preventDefault();
    chooser.files = event.dataTransfer.files;
    chooser.dispatchEvent(new Event('change'));
  }

  protected onFilesSelected(chooser: HTMLInputElement) {
    const files = [...(chooser.files ?? [])];
    // so that the same file can be chosen again
    chooser.value = '';
    this.filesSelected.emit(files);
  }
}
