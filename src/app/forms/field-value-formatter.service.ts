import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { formatUaeDate, parseDateTime } from '../api/core/uae-time';
import { OptionItem } from '../api/shared';
import { HijriDatepickerI18n, withNonBreakingSpaces } from '../common/hijri-names';
import { withCurrentLabels } from './option-lists.service';
import { formatTime } from './dates';
import { FormField } from './form-definition';

type Props = NonNullable<FormField['props']>;

/** Formats the value of a form field as text in the current language. */
@Injectable({ providedIn: 'root' })
export class FieldValueFormatter {
  private readonly translate = inject(TranslateService);
  private readonly hijriNames = inject(HijriDatepickerI18n);

  format({ type, props = {} }: FormField, fieldValue: unknown): string {
    if (fieldValue === undefined || fieldValue === null) return '';
    switch (type) {
      case 'calendar':
        return this.formatDateOrTime(props, parseDateTime(fieldValue));
      case 'hijriCalendar': {
        const { day, month, year } = fieldValue as { day: number; month: number; year: number };
        return withNonBreakingSpaces(`${day} ${this.hijriNames.getMonthFullName(month)} ${year}`);
      }
      case 'picker':
        return getOptions(props).find(({ value }) => String(value) === String(fieldValue))?.label ?? '';
      case 'dropdown':
        return this.formatOptions(withCurrentLabels([fieldValue].flat() as OptionItem[], getOptions(props)));
      default:
        return String(fieldValue);
    }
  }

  private formatOptions(options: OptionItem[]): string {
    const separator = this.translate.getCurrentLang() === 'ar' ? '، ' : ', ';
    return options.map(({ label }) => label).join(separator);
  }

  private formatDateOrTime({ timeOnly, displayFormat }: Props, date?: Date): string {
    if (!date) return '';
    if (timeOnly) return formatTime(date, this.translate.getCurrentLang());
    return formatUaeDate(date, displayFormat, this.translate.instant('forms.monthNames'));
  }
}

const getOptions = ({ options }: Props) => (options ?? []) as OptionItem[];
