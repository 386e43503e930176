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
  password,
  phone,
  text,
} from './form-definition';
import { FormComponent } from './form.component';
import { lazyFieldTypes } from './lazy-field-types';

type Box = typeof text | 'code';

/** What a box is given, and what is sent. Where nothing follows, it is refused as it stands. */
const entries: [box: Box, written: string, sent?: unknown][] = [
  // a keyboard puts a blank behind a word that it proposes, a chat puts marks of direction around what is copied
  [email, 'name@example.com ', 'name@example.com'],
  [email, '\u200Ename@example.com\u202C\u00A0', 'name@example.com'],
  [email, 'mailto:name@example.com?subject=Request', 'name@example.com'],
  [email, 'name@department.velmo.online', 'name@department.velmo.online'],
  [email, 'name @example.com'],
  // dictation ends a sentence
  [email, 'name@example.com.', 'name@example.com'],
  [mobile, '050 123 4567.', '0501234567'],
  ['code', '686 949. ', '686949'],
  [text, 'Trading L.L.C.', 'Trading L.L.C.'],
  [text, ' \u202BAbu Dhabi\u202C ', 'Abu Dhabi'],
  [text, 'می\u200Cخواهم', 'می\u200Cخواهم'],
  // a PDF holds letters in the shapes that they take in a word
  [text, 'ﺩﺑﻲ', 'دبي'],
  [text, 'ﻋﺒﺪ\u00A0ﷲ ﻣﺤﻤ\uFE7Dﺪ ﺍﻷﻣﻴﻦ', 'عبد الله محمّد الأمين'],
  [longText, '\n One line \n\nand another one\n', 'One line \n\nand another one'],
  [growingText, 'One line \n\nand another one\n', 'One line and another one'],
  [password, ' Aa1!aaaa ', ' Aa1!aaaa '],

  // contacts and web pages write telephone numbers in groups
  [mobile, '050 123 4567', '0501234567'],
  [mobile, '\u202A050\u20111234567\u202C', '0501234567'],
  [mobile, '+971 50 123 4567', '00971501234567'],
  [mobile, '+971 (50) 123-4567', '00971501234567'],
  [mobile, '+971 (0)50 123 4567', '00971501234567'],
  ...['042223333', '04 222 3333', '+971 4 222 3333', '00971 (0)4 2223333'].flatMap((typedText): typeof entries => [
    [landline, typedText, '0097142223333'],
    [localLandline, typedText, '042223333'],
  ]),
  [mobileOrLandline, '04 222 3333', '0097142223333'],
  [mobileOrLandline, '050 123 4567', '0501234567'],
  [mobileOrLandline, '12'],
  [localLandline, '050 123 4567'],
  [landline, '٠٤ ٢٢٢ ٣٣٣٣'],
  [phone, '04 123 4567', '041234567'],
  [mobile, '٠٥٠١٢٣٤٥٦٧'],
  [digits, '10-15'],
  [phone, '1,000'],

  ['code', '123456', '123456'],
  ['code', '123 456', '123456'],
  ['code', '\u200F123-456 ', '123456'],
  ['code', '١٢٣٤٥٦', '123456'],
  ['code', '۱۲۳۴۵۶', '123456'],

  [amount, '5000٫5', '5000.5'],
  [amount, '٥٠٠٠', '5000'],
  [amount, '۱۲٬۵۰۰٫۷۵', '12500.75'],
  [amount, '١٢،٥٠٠', '12500'],
  [amount, '12,500.50', '12500.50'],
  [amount, '1 000 000', '1000000'],
  [amount, '12,50,000', '1250000'],
  [amount, '5000,5', '5000.5'],
  [amount, '5000.', '5000'],
  [amount, '1.000', '1000'],
  [amount, 'AED 20.000', '20000'],
  [amount, '٢٠٫٠٠٠', '20000'],
  [amount, '0.500', '0.500'],
  [amount, '1.50', '1.50'],
  [amount, '12,500.00', '12500'],
  [amount, ' ', null],
  [amount, 'AED 5,000', '5000'],
  [amount, '٥٠٠٠ درهم', '5000'],
  [amount, 'درهم 500', '500'],
  [amount, '300\t450'],
  [amount, '1,5'],
  [amount, '1,5000'],
  [amount, '12 5'],
  [amount, '1.000.000'],
  [amount, '10-15'],
  [amount, '-3'],
  [count, ' 1,000', '1000'],
  [count, '1.5'],
  [accountNumber, '1015 2345-6789 01', '10152345678901'],

  [identityNumber, '\u200E784198712345671', '784-1987-1234567-1'],
  [identityNumber, '7841987123456712'],
  [identityNumber, '٧٨٤١٩٨٧١٢٣٤٥٦٧١'],
  [identityNumber, '۷۸۴۱۹۸۷۱۲۳۴۵۶۷۱'],
];

describe('What phones write', () => {
  const dismiss = vi.fn();

  beforeEach(() => {
    dismiss.mockClear();
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), lazyFieldTypes, { provide: ModalController, useValue: { dismiss } }],
    });
  });

  const enterText = (page: HTMLElement, typedText: string) => {
    const box = page.querySelector<HTMLInputElement>('input, textarea')!;
    box.value = typedText;
    box.dispatchEvent(new Event('input', { bubbles: true }));
    return box;
  };

  const confirmCode = (typedText: string) => {
    const fixture = TestBed.createComponent(OptValidationComponent);
    fixture.detectChanges();
    enterText(fixture.nativeElement, typedText);
    fixture.componentInstance.confirm();
    return dismiss.mock.lastCall?.[0].data;
  };

  const renderField = async (field: typeof text, model: { box: unknown }) => {
    const fixture = TestBed.createComponent(FormComponent);
    const form = new FormGroup({});
    const inputs = { form, model, fields: [field('box', '', { required: false })] };
    for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    return { form, page: fixture.nativeElement as HTMLElement };
  };

  const getEnteredValue = async (field: typeof text, typedText: string) => {
    const model = { box: undefined };
    const { form, page } = await renderField(field, model);
    const box = enterText(page, typedText);
    box.dispatchEvent(new Event('change'));
    if (form.valid) expect(box.value).toBe(String(model.box ?? ''));
    return form.valid ? model.box : undefined;
  };

  it.each(entries)('%o is meant as %o', async (box, typedText, sent) => {
    expect(box === 'code' ? confirmCode(typedText) : await getEnteredValue(box, typedText)).toBe(sent);
  });

  it('reads no amount of a record anew when somebody only looks into its box', async () => {
    const model = { box: '1.234' };
    const { page } = await renderField(amount, model);
    page.querySelector('input')!.dispatchEvent(new Event('blur'));
    expect([model.box, page.querySelector('input')!.value]).toEqual(['1.234', '1.234']);
  });
});
