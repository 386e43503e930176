import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import en from '../../../../public/assets/i18n/en.json';
import { createUaeDate, formatUaeDate } from '../../api/core/uae-time';
import { DateSheetComponent } from './date-sheet.component';

describe('DateSheetComponent', () => {
  const modals = { dismiss: vi.fn() };
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe = vi.fn();
      disconnect = vi.fn();
    },
  );

  async function openSheet(inputs: Record<string, unknown>) {
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: ModalController, useValue: modals }],
    });
    const translate = TestBed.inject(TranslateService);
    translate.setTranslation('en', en);
    translate.use('en');
    const fixture = TestBed.createComponent(DateSheetComponent);
    for (const [name, value] of Object.entries({ title: 'Date', ...inputs }))
      fixture.componentRef.setInput(name, value);
    fixture.autoDetectChanges();
    await fixture.whenStable();
    const element: HTMLElement = fixture.nativeElement;
    const getSliders = () => [...element.querySelectorAll<HTMLElement>('[role=slider]')];
    const getColumns = () => getSliders().map(({ children }) => [...children]);
    return {
      getColumnRanges: () =>
        getColumns().map((options) => `${options[0].textContent} … ${options.at(-1)!.textContent}`),
      selectOption: async (column: number, label: string) => {
        const option = getColumns()[column].find(({ textContent }) => textContent === label);
        option!.dispatchEvent(new Event('click', { bubbles: true }));
        await fixture.whenStable();
      },
      type: async (column: number, text: string) => {
        const slider = getSliders()[column];
        slider.dispatchEvent(new Event('focus'));
        for (const key of text) slider.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
        await fixture.whenStable();
      },
      getError: async () => {
        await fixture.whenStable();
        return element.querySelector('[role=alert]')!.textContent.trim();
      },
      confirm: () => {
        modals.dismiss.mockClear();
        element.querySelector('ion-button')!.click();
        return modals.dismiss.mock.lastCall?.[0];
      },
    };
  }

  const [day, month, year] = [0, 1, 2];

  beforeEach(() => void vi.setSystemTime(createUaeDate(2026, 11, 10)));
  afterEach(() => void vi.useRealTimers());

  const [later, earlier] = ['Please choose a later day', 'Please choose an earlier day'];

  it.each<
    [caseName: string, bounds: Record<string, Date>, selections: [column: number, label: string, expected: string][]]
  >([
    [
      'next January while it is December',
      { value: createUaeDate(2026, 11, 28), min: createUaeDate(2026, 11, 28, 15) },
      [
        [day, '15', later],
        [month, 'January', later],
        [year, '2030', '15/01/2030'],
      ],
    ],
    [
      'the last day of an earlier year while it is January',
      { value: createUaeDate(2027, 0, 5, 9), max: createUaeDate(2027, 0, 5, 10) },
      [
        [day, '31', earlier],
        [month, 'December', earlier],
        [year, '1985', '31/12/1985'],
        [month, 'November', earlier],
        [month, 'October', '31/10/1985'],
      ],
    ],
    [
      'another year for a date that expired years ago',
      { value: createUaeDate(2024, 0, 15), min: createUaeDate(2026, 11, 28) },
      [
        [day, '15', later],
        [year, '2030', '15/01/2030'],
      ],
    ],
    [
      'the date of a stored request that is in the past',
      { value: createUaeDate(2025, 11, 28), min: createUaeDate(2026, 11, 28), storedDate: createUaeDate(2025, 11, 28) },
      [
        [day, '28', '28/12/2025'],
        [day, '29', later],
        [day, '28', '28/12/2025'],
      ],
    ],
  ])('lets the user select day, month and year in any order: %s', async (_, bounds, selections) => {
    const sheet = await openSheet(bounds);
    expect(sheet.getColumnRanges().slice(0, 2)).toEqual(['1 … 31', 'January … December']);
    for (const [column, label, expected] of selections) {
      await sheet.selectOption(column, label);
      expect(await sheet.getError()).toBe('');
      const date = sheet.confirm();
      expect(date ? formatUaeDate(date) : await sheet.getError(), label).toBe(expected);
    }
  });

  it('keeps the 31st selected when the user scrolls from January past February to March', async () => {
    const sheet = await openSheet({ value: createUaeDate(2027, 0, 31) });
    await sheet.selectOption(month, 'February');
    sheet.confirm();
    expect(await sheet.getError()).toBe(earlier);
    await sheet.selectOption(month, 'March');
    expect(sheet.confirm()).toEqual(createUaeDate(2027, 2, 31));
  });

  it.each([
    ['12 May 1990', ['12', 'may', '1990'], '12/05/1990'],
    ['1 June 2001 with Arabic digits', ['١', 'jun', '٢٠٠١'], '01/06/2001'],
    ['the second try after a typing error', ['3x2', 'mxjuly', '19992000'], '02/07/2000'],
  ])('selects the date that the user types column by column: %s', async (_, texts, expected) => {
    const sheet = await openSheet({ value: createUaeDate(2026, 0, 20), max: createUaeDate(2026, 11, 10) });
    for (const [column, text] of texts.entries()) await sheet.type(column, text);
    expect(formatUaeDate(sheet.confirm())).toBe(expected);
  });

  it('selects a time with the 12-hour clock', async () => {
    const sheet = await openSheet({ presentation: 'time', value: createUaeDate(2027, 0, 1, 0, 5) });
    expect(sheet.getColumnRanges()).toEqual(['12 … 11', '00 … 59', 'AM … PM']);
    await sheet.selectOption(2, 'PM');
    expect(sheet.confirm()).toEqual(createUaeDate(2027, 0, 1, 12, 5));
    for (const [column, text] of ['9', '5', 'a'].entries()) await sheet.type(column, text);
    expect(sheet.confirm()).toEqual(createUaeDate(2027, 0, 1, 9, 5));
  });
});
