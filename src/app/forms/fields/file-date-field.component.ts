import { afterNextRender, Component, computed, inject, Injector, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { alertCircleOutline, calendarOutline, trashOutline } from 'ionicons/icons';
import { dateText } from '../../api/core/clock';
import { inYears } from '../dates';
import { SheetsService } from '../sheets/sheets.service';
import { AttachmentField, ChosenFile, freeName } from './attachment-field';
import { AttachmentListComponent } from './attachment-list.component';
import { FileChooserComponent } from './file-chooser.component';

/** Attachments with an expiry date each: the user chooses files, gives their dates and then sends them. */
@Component({
  selector: 'app-file-date-field',
  imports: [AttachmentListComponent, FileChooserComponent, IonButton, IonIcon, TranslatePipe],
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
    @for (item of pending(); track item.file) {
      @let name = names()[$index];
      @let full = name + ' – ' + caption;
      <div class="velmo-file" [class.velmo-invalid]="!item.expDate">
        <div class="velmo-grow">
          <bdi>{{ name }}</bdi>
          <span class="velmo-state">{{ 'forms.labels.expiryDate' | translate }}</span>
          <button
            type="button"
            class="velmo-box"
            aria-haspopup="dialog"
            [attr.aria-label]="('forms.labels.expiryDate' | translate) + ' ' + full"
            [attr.aria-describedby]="item.expDate ? null : id + '-needed'"
            (click)="askForDate(item)"
          >
            <span>
              <bdi dir="ltr">{{ dateText(item.expDate) }}</bdi>
            </span>
            <ion-icon name="calendar-outline" aria-hidden="true" />
          </button>
        </div>
        <ion-button
          fill="clear"
          [attr.aria-label]="('forms.buttons.delete.title' | translate) + ' ' + full"
          (click)="drop(item)"
        >
          <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
        </ion-button>
      </div>
    }
    @if (pending().length) {
      @if (hasDates()) {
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
  private readonly sheets = inject(SheetsService);
  private readonly injector = inject(Injector);

  protected readonly dateText = dateText;
  protected readonly pending = signal<ChosenFile[]>([]);
  /** What the files are called: as they will be once they are sent. */
  protected readonly names = computed(() => {
    const others = this.besides(this.pending()).map(({ name }) => name);
    return this.pending().reduce<string[]>((names, { file }) => [...names, freeName(file, [...others, ...names])], []);
  });
  protected readonly hasDates = computed(() => this.pending().some(({ expDate }) => expDate));

  constructor() {
    super();
    addIcons({ alertCircleOutline, calendarOutline, trashOutline });
  }

  protected override get chosen() {
    return [...super.chosen, ...this.pending().map(({ file }) => file)];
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
    for (const { file } of this.pending()) chosen.delete(file);
    this.pending.update((pending) => [...pending, ...[...chosen].map((file) => ({ file }))]);
    afterNextRender(() => this.missingDate()?.focus(), { injector: this.injector });
  }

  protected async askForDate(item: ChosenFile) {
    const expDate = await this.sheets.chooseDate({
      title: this.translate.instant('forms.labels.expiryDate'),
      value: item.expDate,
      min: new Date(),
      max: inYears(50),
    });
    if (!expDate) return;
    this.pending.update((pending) => pending.map((one) => (one === item ? { ...one, expDate } : one)));
  }

  protected drop(item: ChosenFile) {
    this.pending.update((pending) => pending.filter((one) => one !== item));
    this.tellRemoved(item.file.name);
  }

  /** Sends the chosen files once all of them have their dates. */
  protected upload() {
    const pending = this.pending();
    if (!pending.every(({ expDate }) => expDate)) return this.missingDate()?.focus();
    this.pending.set([]);
    for (const one of this.renew(pending)) this.send(one);
  }

  private missingDate() {
    return this.element.querySelector<HTMLElement>('.velmo-invalid button');
  }
}
