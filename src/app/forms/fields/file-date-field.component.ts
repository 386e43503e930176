import { afterNextRender, Component, inject, Injector, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { FormlyForm } from '@ngx-formly/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { Definition } from '../definition';
import { AttachmentEntry } from '../form.service';
import { translated } from '../translate.extension';
import { AttachmentField } from './attachment-field';
import { AttachmentListComponent } from './attachment-list.component';
import { FileChooserComponent } from './file-chooser.component';

/** A chosen file, and the form in which its date is given. */
interface PendingFile {
  entry: AttachmentEntry;
  form: FormGroup;
  fields: Definition;
}

/** Attachments with an expiry date each: the user chooses files, gives their dates and then sends them. */
@Component({
  selector: 'app-file-date-field',
  imports: [AttachmentListComponent, FileChooserComponent, FormlyForm, IonButton, IonIcon, TranslatePipe],
  template: `
    @if (!props.disabled) {
      <app-file-chooser
        [id]="id"
        [text]="'forms.buttons.chooseFile.label' | translate"
        [of]="props.label ?? ''"
        [describedBy]="description"
        [types]="allowed"
        (chosen)="choose($event)"
      />
    }
    @for (item of pending(); track item) {
      <div class="velmo-file" [class.velmo-invalid]="!isDated(item)">
        <div class="velmo-grow">
          <bdi>{{ item.entry.name }}</bdi>
          <span class="velmo-state">{{ 'forms.labels.expiryDate' | translate }}</span>
          <formly-form
            [form]="item.form"
            [fields]="item.fields"
            [model]="item.entry"
            (modelChange)="pending.set([...pending()])"
          />
        </div>
        <ion-button
          fill="clear"
          [attr.aria-label]="('forms.buttons.delete.title' | translate) + ' ' + item.entry.name + ' – ' + caption"
          (click)="drop(item)"
        >
          <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
        </ion-button>
      </div>
    }
    @if (pending().length) {
      @if (pending().some(isDated)) {
        <p class="velmo-notice" role="status">
          <ion-icon name="alert-circle-outline" aria-hidden="true" />
          {{ 'forms.labels.uploadFile' | translate }}
        </p>
      }
      <ion-button
        expand="block"
        fill="outline"
        [attr.aria-label]="('forms.buttons.upload.label' | translate) + ' ' + props.label"
        (click)="upload()"
      >
        {{ 'forms.buttons.upload.label' | translate }}
      </ion-button>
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

  protected readonly pending = signal<PendingFile[]>([]);

  protected override get chosen() {
    return [...super.chosen, ...this.pending().map(({ entry }) => entry)];
  }

  protected override objection() {
    return this.pending().length ? 'forms.labels.uploadFile' : super.objection();
  }

  protected override forget() {
    super.forget();
    this.pending.set([]);
  }

  protected async choose(files: File[]) {
    const chosen = await this.sift(files);
    for (const { entry } of this.pending()) chosen.delete(entry.file!);
    for (const file of chosen) {
      const next = this.pendingOf(this.entryOf(file));
      this.pending.update((pending) => [...pending, next]);
    }
    afterNextRender(() => this.missingDate()?.focus(), { injector: this.injector });
  }

  private pendingOf(entry: AttachmentEntry): PendingFile {
    const name = (date: string) => `${date} ${entry.name} – ${this.caption}`;
    const label = translated(this.translate, 'forms.labels.expiryDate').pipe(map(name));
    const props = { hideLabel: true, starred: true };
    const date = { type: 'calendar', key: 'expDate', props, expressions: { 'props.label': label } };
    return { entry, form: new FormGroup({}), fields: [date] };
  }

  protected readonly isDated = ({ entry, form }: PendingFile) => !!entry.expDate && form.valid;

  protected drop(item: PendingFile) {
    this.pending.update((pending) => pending.filter((one) => one !== item));
    this.tellRemoved(item.entry.name);
  }

  /** Sends the chosen files once all of them have their dates. */
  protected upload() {
    const pending = this.pending();
    if (!pending.every(this.isDated)) return this.missingDate()?.focus();
    this.pending.set([]);
    for (const { entry } of pending) this.add({ ...entry, fileSize: sizeText(entry.file!.size) });
  }

  private missingDate() {
    return this.element.querySelector<HTMLElement>('.velmo-invalid :is(input, button)');
  }
}

/** A size as people read it: "500 Bytes", "1.5 KB". */
export function sizeText(bytes: number): string {
  if (!bytes) return 'n/a';
  const step = Math.floor(Math.log(bytes) / Math.log(1024));
  return step ? `${(bytes / 1024 ** step).toFixed(1)} ${['KB', 'MB', 'GB', 'TB'][step - 1]}` : `${bytes} Bytes`;
}
