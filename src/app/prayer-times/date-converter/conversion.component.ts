import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { createUaeDate } from '../../api/core/uae-time';
import { withNonBreakingSpaces } from '../../common/hijri-names';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { formatDateParts } from '../../forms/dates';
import { FormFieldsModule } from '../../forms/form-fields.module';
import { DateConverter } from './date-converter';

/** Form that converts a date between the Gregorian and the Hijri calendar, with the result below it. */
@Component({
  selector: 'app-conversion',
  imports: [FormFieldsModule, IonButton, LoadedDirective, TranslatePipe],
  template: `
    @let converter = tab();
    <form [formGroup]="converter.form" (ngSubmit)="converter.convertDate()">
      <app-form [form]="converter.form" [fields]="converter.fields" [model]="converter.model()" />
      <ion-button expand="block" type="submit">{{ 'forms.buttons.search.label' | translate }}</ion-button>
      <ion-button expand="block" fill="clear" (click)="converter.resetDate()">
        {{ 'forms.buttons.reset.label' | translate }}
      </ion-button>
    </form>
    <ng-container *appLoaded="converter.conversion">
      @if (result(); as result) {
        <hr />
        <div class="velmo-card" role="status">
          <h2>{{ result.day }}</h2>
          <p class="velmo-muted">{{ 'prayerTime.dateInGregorianDate' | translate }}</p>
          <p class="velmo-card-title">{{ result.gregorian }}</p>
          <p class="velmo-muted">{{ 'prayerTime.dateInHijriDate' | translate }}</p>
          <p class="velmo-card-title">{{ result.hijri }}</p>
        </div>
      }
    </ng-container>
  `,
  styles: `
    .velmo-card {
      padding: var(--velmo-space-4);
      text-align: center;
    }
    h2 {
      padding-block-end: var(--velmo-space-3);
      border-block-end: 1px solid var(--velmo-line);
      font-size: var(--velmo-text-xl);
    }
    .velmo-muted {
      margin-block-start: var(--velmo-space-3);
    }
  `,
})
export class ConversionComponent<T> {
  private readonly translate = inject(TranslateService);

  readonly tab = input.required<DateConverter<T>>();

  /** The weekday and the date in both calendars, formatted in the current language. */
  protected readonly result = computed(() => {
    const language = this.translate.currentLang() ?? 'ar';
    const conversion = this.tab().conversion.value();
    if (!conversion) return undefined;
    const [year, month, day] = conversion.gregorian.split('/').map(Number);
    const weekday = formatDateParts(createUaeDate(year, month - 1, day), language, { weekday: 'long' });
    return {
      day: language === 'ar' ? `${this.translate.instant('prayerTime.day')} ${weekday}` : weekday,
      gregorian: this.formatDate(conversion.gregorian, 'forms.monthNames'),
      hijri: this.formatDate(conversion.hijri, 'forms.monthsHijri'),
    };
  });

  /** Formats a date such as "2024/3/11" with the name of the month. */
  private formatDate(date: string, monthNamesKey: string): string {
    const [year, month, day] = date.split('/');
    const monthName = this.translate.instant(monthNamesKey)[Number(month) - 1];
    return withNonBreakingSpaces(`${day}/${monthName}/${year}`);
  }
}
