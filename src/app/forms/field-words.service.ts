/*
 * Turns the value of a form field into text for display. The field type picks the route: calendar
 * types go through date formatting, choice types through the labels of their options, and other
 * types through plain string conversion. A missing value, or a picker value without a matching
 * option, gives an empty string.
 */
import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { dateText, readMoment } from '../api/core/clock';
import { OptionItem } from '../api/shared';
import { HijriDatepickerI18n, unbroken } from '../common/hijri-names';
import { renamed } from './choice-lists.service';
import { timeText } from './dates';
import { FormField } from './definition';

type Props = NonNullable<FormField['props']>;

/** Says what a field holds, in the words of the current language. */
@Injectable({ providedIn: 'root' })
export class FieldWords {
  private readonly translate = inject(TranslateService);
  private readonly hijriNames = inject(HijriDatepickerI18n);

  of({ type, props = {} }: FormField, held: unknown): string {
    if (held === undefined || held === null) return '';
    switch (type) {
      case 'calendar':
        return this.ofDate(props, readMoment(held));
      case 'hijriCalendar': {
        const { day, month, year } = held as { day: number; month: number; year: number };
        return unbroken(`${day} ${this.hijriNames.getMonthFullName(month)} ${year}`);
      }
      case 'picker':
        // Compares both sides as strings, so a held number 3 finds an option whose value is '3'.
        return optionsOf(props).find(({ value }) => String(value) === String(held))?.label ?? '';
      case 'dropdown':
        // Wrapping and flattening lets a single held item and a list of items take the same path.
        return renamed([held].flat() as OptionItem[], optionsOf(props))
          .map(({ label }) => label)
          .join(this.translate.getCurrentLang() === 'ar' ? '، ' : ', ');
      default:
        return String(held);
    }
  }

  private ofDate({ timeOnly, displayFormat }: Props, date?: Date): string {
    if (!date) return '';
    if (timeOnly) return timeText(date, this.translate.getCurrentLang());
    return dateText(date, displayFormat, this.translate.instant('forms.monthNames'));
  }
}

const optionsOf = ({ options }: Props) => (options ?? []) as OptionItem[];
