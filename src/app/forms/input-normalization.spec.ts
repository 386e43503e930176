import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { OptValidationComponent } from '../common/dialog/opt-validation.component';
import {
  accountNumber,
  amount,
  count,
  digits,
  email,
  growingText,
  identityNumber,
  landline,
  localLandline,
  longText,
  mobile,
  mobileOrLandline,
  numberWithHyphen,
  password,
  phone,
  text,
} from './form-definition';
import { FormComponent } from './form.component';
import { lazyFieldTypes } from './lazy-field-types';

const fieldBuilders = {
  accountNumber,
  amount,
  count,
  digits,
  email,
  growingText,
  identityNumber,
  landline,
  localLandline,
  longText,
  mobile,
  mobileOrLandline,
  numberWithHyphen,
  password,
  phone,
  text,
};
type FieldName = keyof typeof fieldBuilders | 'code';

/** The typed text and the submitted value by type of field. Without a value, the field shows a validation error. */
const inputs: [field: FieldName, typedText: string, value?: unknown][] = [
  // On-screen keyboards add a space after a suggested word. Messengers add direction marks to copied text.
  ['email', 'name@example.com ', 'name@example.com'],
  ['email', '\u200Ename@example.com\u202C\u00A0', 'name@example.com'],
  ['email', 'mailto:name@example.com?subject=Request', 'name@example.com'],
  ['email', 'name@department.velmo.online', 'name@department.velmo.online'],
  ['email', 'name @example.com'],
  // Dictation adds a full stop.
  ['email', 'name@example.com.', 'name@example.com'],
  ['mobile', '050 123 4567.', '0501234567'],
  ['code', '686 949. ', '686949'],
  ['text', 'Trading L.L.C.', 'Trading L.L.C.'],
  ['text', ' \u202BAbu Dhabi\u202C ', 'Abu Dhabi'],
  ['text', 'می\u200Cخواهم', 'می\u200Cخواهم'],
  // Text from a PDF can contain Arabic presentation forms instead of letters.
  ['text', 'ﺩﺑﻲ', 'دبي'],
  ['text', 'ﻋﺒﺪ\u00A0ﷲ ﻣﺤﻤ\uFE7Dﺪ ﺍﻷﻣﻴﻦ', 'عبد الله محمّد الأمين'],
  ['longText', '\n One line \n\nand another one\n', 'One line \n\nand another one'],
  ['growingText', 'One line \n\nand another one\n', 'One line and another one'],
  ['password', ' Aa1!aaaa ', ' Aa1!aaaa '],

  // Contacts and websites show phone numbers in groups of digits.
  ['mobile', '050 123 4567', '0501234567'],
  ['mobile', '\u202A050\u20111234567\u202C', '0501234567'],
  ['mobile', '+971 50 123 4567', '00971501234567'],
  ['mobile', '+971 (50) 123-4567', '00971501234567'],
  ['mobile', '971 50 123 4567', '00971501234567'],
  ['phone', '97142223333', '0097142223333'],
  ['localLandline', '97142223333', '042223333'],
  ['mobile', '+971 (0)50 123 4567', '00971501234567'],
  ...['042223333', '04 222 3333', '+971 4 222 3333', '00971 (0)4 2223333'].flatMap((typedText): typeof inputs => [
    ['landline', typedText, '0097142223333'],
    ['localLandline', typedText, '042223333'],
  ]),
  ['mobileOrLandline', '04 222 3333', '0097142223333'],
  ['mobileOrLandline', '050 123 4567', '0501234567'],
  ['mobileOrLandline', '800 4357', '8004357'],
  ['mobileOrLandline', '600 52 2222', '600522222'],
  ['mobileOrLandline', '12'],
  ['localLandline', '050 123 4567'],
  ['landline', '٠٤ ٢٢٢ ٣٣٣٣'],
  ['phone', '04 123 4567', '041234567'],
  ['mobile', '٠٥٠١٢٣٤٥٦٧'],
  ['digits', '10-15'],
  ['phone', '1,000'],

  ['code', '123456', '123456'],
  ['code', '123 456', '123456'],
  ['code', '\u200F123-456 ', '123456'],
  ['code', '١٢٣٤٥٦', '123456'],
  ['code', '۱۲۳۴۵۶', '123456'],

  ['amount', '5000٫5', '5000.5'],
  ['amount', '٥٠٠٠', '5000'],
  ['amount', '۱۲٬۵۰۰٫۷۵', '12500.75'],
  ['amount', '١٢،٥٠٠', '12500'],
  ['amount', '12,500.50', '12500.50'],
  ['amount', '1 000 000', '1000000'],
  ['amount', '12,50,000', '1250000'],
  ['amount', '5000.', '5000'],
  ['amount', '1.50', '1.50'],
  ['amount', '12,500.00', '12500'],
  ['amount', '2500.5000', '2500.50'],
  ['amount', '2500.0000', '2500'],
  ['amount', ' ', null],
  // Three decimals can mean one thousand.
  ['amount', '1.000'],
  ['amount', '٢٠٫٠٠٠'],
  ['amount', '0.500'],
  ['amount', '0,500'],
  ['amount', '5000,5'],
  ['amount', 'AED 5,000'],
  ['amount', '300\t450'],
  ['amount', '1,5'],
  ['amount', '1,5000'],
  ['amount', '12 5'],
  ['amount', '1.000.000'],
  ['amount', '10-15'],
  ['amount', '-3'],
  ['count', ' 1,000', '1000'],
  ['count', '1.5'],
  // These numbers are no amounts.
  ['numberWithHyphen', '345 123', '345 123'],
  ['numberWithHyphen', '٢١٤،٢١٥', '214,215'],
  ['accountNumber', '1015 2345-6789 01', '10152345678901'],
  ['accountNumber', '9712 3456 7890', '971234567890'],

  ['identityNumber', '\u200E784198712345671', '784-1987-1234567-1'],
  ['identityNumber', '7841987123456712'],
  ['identityNumber', '٧٨٤١٩٨٧١٢٣٤٥٦٧١'],
  ['identityNumber', '۷۸۴۱۹۸۷۱۲۳۴۵۶۷۱'],
];

describe('Input normalization in form fields', () => {
  const dismiss = vi.fn();

  beforeEach(() => {
    dismiss.mockClear();
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), lazyFieldTypes, { provide: ModalController, useValue: { dismiss } }],
    });
  });

  const enterText = (page: HTMLElement, typedText: string) => {
    const input = page.querySelector<HTMLInputElement>('input, textarea')!;
    input.value = typedText;
    input.dispatchEvent(new Event('input', { bubbles: true }));
    return input;
  };

  const confirmCode = (typedText: string) => {
    const fixture = TestBed.createComponent(OptValidationComponent);
    fixture.detectChanges();
    enterText(fixture.nativeElement, typedText);
    fixture.componentInstance.confirm();
    return dismiss.mock.lastCall?.[0];
  };

  const renderField = async (createField: typeof text, model: { field: unknown }) => {
    const fixture = TestBed.createComponent(FormComponent);
    const form = new FormGroup({});
    const componentInputs = { form, model, fields: [createField('field', '', { required: false })] };
    for (const [name, value] of Object.entries(componentInputs)) fixture.componentRef.setInput(name, value);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    return { form, page: fixture.nativeElement as HTMLElement };
  };

  const getSubmittedValue = async (createField: typeof text, typedText: string) => {
    const model = { field: undefined };
    const { form, page } = await renderField(createField, model);
    const input = enterText(page, typedText);
    input.dispatchEvent(new Event('change'));
    if (form.valid) expect(input.value).toBe(String(model.field ?? ''));
    return form.valid ? model.field : undefined;
  };

  it.each(inputs)(
    'normalizes the input in a field of type %s from %o to %o (undefined if it is invalid)',
    async (field, typedText, value) => {
      const submittedValue =
        field === 'code' ? confirmCode(typedText) : await getSubmittedValue(fieldBuilders[field], typedText);
      expect(submittedValue).toBe(value);
    },
  );
});
