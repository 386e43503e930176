import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { attachOutline } from 'ionicons/icons';

/** A button that lets the user choose files, several at once. */
@Component({
  selector: 'app-file-chooser',
  imports: [IonButton, IonIcon],
  template: `
    <ion-button
      expand="block"
      fill="outline"
      [disabled]="disabled()"
      [attr.aria-label]="text() + ' ' + of()"
      (click)="chooser.click()"
    >
      <ion-icon slot="start" name="attach-outline" aria-hidden="true" />
      {{ text() }}
    </ion-button>
    <input #chooser type="file" multiple hidden (change)="choose(chooser)" />
  `,
})
export class FileChooserComponent {
  readonly text = input.required<string>();
  /** The caption of the field, which tells this button from those of other fields. */
  readonly of = input.required<string>();
  readonly disabled = input.required<boolean>();
  readonly chosen = output<File[]>();

  constructor() {
    addIcons({ attachOutline });
  }

  protected choose(chooser: HTMLInputElement) {
    const files = [...(chooser.files ?? [])];
    // so that the same file can be chosen again
    chooser.value = '';
    this.chosen.emit(files);
  }
}
