import { Component, inject, input, model } from '@angular/core';
import { IonDatetime } from '@ionic/angular/ion-datetime';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslateService } from '@ngx-translate/core';
import { SheetComponent } from './sheet.component';

/** Wheels for a date, a month or a time of day. All moments are local ones without a time zone. */
@Component({
  selector: 'app-date-sheet',
  imports: [IonDatetime, SheetComponent],
  template: `
    <app-sheet [title]="title()" (choose)="modals.dismiss(value())">
      <ion-datetime
        preferWheel
        [presentation]="presentation()"
        hourCycle="h12"
        [locale]="locale"
        [value]="value()"
        [min]="min()"
        [max]="max()"
        (ionValueChange)="value.set($event.detail.value)"
      />
    </app-sheet>
  `,
})
export class DateSheetComponent {
  readonly title = input('');
  readonly presentation = input<'date' | 'month-year' | 'time'>('date');
  readonly min = input<string>();
  readonly max = input<string>();
  readonly value = model<string | string[] | null>();

  protected readonly modals = inject(ModalController);
  protected readonly locale =
    inject(TranslateService).getCurrentLang() === 'ar' ? 'ar-SA-u-ca-gregory-nu-latn' : 'en-GB';
}
