import { afterNextRender, Component, computed, inject, Injector, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { dateText } from '../../api/core/clock';
import { clean } from '../../common/entries';
import { isOnScreen } from '../../device/keyboard.service';
import { inYears, readDay } from '../dates';
import { Exchange } from '../definition';
import { SheetsService } from '../sheets/sheets.service';
import { AttachmentField, ChosenFile, freeName } from './attachment-field';
import { AttachmentListComponent } from './attachment-list.component';
import { FileChooserComponent } from './file-chooser.component';
import { HeldDirective } from './held.directive';

/** A file, and what was typed for its date and cannot be taken. */
type PendingFile = ChosenFile & Pick<Exchange, 'refused'>;

/** Attachments with an expiry date each: the user chooses files, gives their dates and then sends them. */
@Component({
  selector: 'app-file-date-field',
  imports: [AttachmentListComponent, FileChooserComponent, HeldDirective, IonButton, IonIcon, TranslatePipe],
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
          @let label = ('forms.labels.expiryDate' | translate) + ' ' + full;
          @if (isPressed) {
            <button
              type="button"
              class="velmo-box"
              aria-haspopup="dialog"
              [attr.aria-label]="label"
              [attr.aria-describedby]="item.expDate ? null : id + '-needed'"
              (click)="askForDate(item)"
            >
              <span>
                <bdi dir="ltr">{{ dateText(item.expDate) }}</bdi>
              </span>
              <ion-icon name="calendar-outline" aria-hidden="true" />
            </button>
          } @else {
            <div class="velmo-box">
              <input
                autocomplete="off"
                [placeholder]="'forms.placeholders.date' | translate"
                [attr.aria-label]="label"
                [attr.aria-describedby]="item.refused ? id + '-refused' + $index : item.expDate ? null : id + '-needed'"
                [appHeld]="item.refused?.text ?? dateText(item.expDate)"
                (entered)="enter(item, $event)"
              />
              <button type="button" tabindex="-1" [attr.aria-label]="label" (click)="askForDate(item)">
                <ion-icon name="calendar-outline" aria-hidden="true" />
              </button>
            </div>
            @if (item.refused) {
              <p class="velmo-error" [id]="id + '-refused' + $index">
                <ion-icon name="alert-circle" aria-hidden="true" />{{ item.refused.reason | translate }}
              </p>
            }
          }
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

  protected readonly isPressed = isOnScreen();
  protected readonly dateText = dateText;
  protected readonly pending = signal<PendingFile[]>([]);
  /** What the files are called: as they will be once they are sent. */
  protected readonly names = computed(() => {
    const others = this.besides(this.pending()).map(({ name }) => name);
    return this.pending().reduce<string[]>((names, { file }) => [...names, freeName(file, [...others, ...names])], []);
  });
  protected readonly hasDates = computed(() => this.pending().some(({ expDate }) => expDate));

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

  protected async askForDate(item: PendingFile) {
    const expDate = await this.sheets.chooseDate({
      title: this.translate.instant('forms.labels.expiryDate'),
      value: item.expDate,
      min: new Date(),
      max: inYears(50),
    });
    if (expDate) this.date(item, { expDate });
  }

  protected enter(item: PendingFile, typed: string) {
    const text = clean(typed);
    const { value, reason } = readDay(text, new Date(), inYears(50));
    this.date(item, reason && text ? { refused: { text, reason } } : { expDate: value });
  }

  private date({ file }: PendingFile, date: Partial<PendingFile>) {
    this.pending.update((pending) => pending.map((one) => (one.file === file ? { file, ...date } : one)));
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
    return this.element.querySelector<HTMLElement>('.velmo-invalid :is(input, button)');
  }
}
