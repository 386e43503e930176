import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { formatUaeDate, parseDateTime } from '../api/core/uae-time';
import { OptionItem } from '../api/shared';
import { HijriDatepickerI18n, withNonBreakingSpaces } from '../common/hijri-names';
import { withCurrentLabels } from './option-lists.service';
import { formatTime } from './dates';
import { FormField } from './form-definition';

type Props = NonNullable<FormField['props']>;

/** Formats field values as text in the current language. */
@Injectable({ providedIn: 'root' })
export class FieldValueFormatter {
  private readonly translate = inject(TranslateService);
  private readonly hijriNames = inject(HijriDatepickerI18n);

  format(field: FormField, fieldValue: unknown): string {
    if (fieldValue === undefined || fieldValue === null) return '';
    const { type, props = {} } = field;
    switch (type) {
      case 'calendar':
        return this.formatDateOrTime(props, parseDateTime(fieldValue));
      case 'hijriCalendar': {
        const { day, month, year } = fieldValue as { day: number; month: number; year: number };
        return withNonBreakingSpaces(`${day} ${this.hijriNames.getMonthFullName(month)} ${year}`);
      }
      // The value of a picker is the value of the selected option, such as "7".
      case 'picker':
        return getOptions(props).find(({ value }) => String(value) === String(fieldValue))?.label ?? '';
      // The value of a dropdown is a whole option, or a list of options.
      case 'dropdown': {
        const selectedOptions = [fieldValue as OptionItem | OptionItem[]].flat();
        // The labels of the selected options may be in another language.
        return this.joinLabels(withCurrentLabels(selectedOptions, getOptions(props)));
      }
      default:
        return String(fieldValue);
    }
  }

  private joinLabels(options: OptionItem[]): string {
    const separator = this.translate.getCurrentLang() === 'ar' ? '، ' : ', ';
    return options.map(({ label }) => label).join(separator);
  }

  private formatDateOrTime(props: Props, date?: Date): string {
    if (!date) return '';
    if (props['timeOnly']) return formatTime(date, this.translate.getCurrentLang());
    return formatUaeDate(date, props['displayFormat'], this.translate.instant('forms.monthNames'));
  }
}

const getOptions = ({ options }: Props) => (options ?? []) as OptionItem[];
