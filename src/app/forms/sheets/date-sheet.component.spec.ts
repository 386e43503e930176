import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular/modal-controller';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import en from '../../../../public/assets/i18n/en.json';
import { momentOf } from '../../api/core/clock';
import { DateSheetComponent } from './date-sheet.component';

describe('The wheels of a date', () => {
  const modals = { dismiss: vi.fn() };
  // the wheels wait until they are seen
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe = vi.fn();
      disconnect = vi.fn();
    },
  );

  async function open(inputs: Record<string, unknown>) {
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
    const wheels = () => [...element.querySelectorAll('[role=slider]')].map(({ children }) => [...children]);
    return {
      shown: () => wheels().map((choices) => `${choices[0].textContent} … ${choices.at(-1)!.textContent}`),
      turn: async (wheel: number, choice: string) => {
        const option = wheels()[wheel].find(({ textContent }) => textContent === choice);
        option!.dispatchEvent(new Event('click', { bubbles: true }));
        await fixture.whenStable();
      },
      chosen: () => {
        element.querySelector('ion-button')!.click();
        return modals.dismiss.mock.lastCall![0];
      },
    };
  }

  it('offer the days that a month has, within the bounds', async () => {
    const sheet = await open({
      value: momentOf(2027, 0, 31),
      min: momentOf(2026, 10, 20, 15),
      max: momentOf(2028, 1, 10),
    });
    expect(sheet.shown()).toEqual(['1 … 31', 'January … December', '2026 … 2028']);
    await sheet.turn(1, 'February');
    expect(sheet.shown()[0]).toBe('1 … 28');
    expect(sheet.chosen()).toEqual(momentOf(2027, 1, 28));
    await sheet.turn(2, '2026');
    expect(sheet.shown()).toEqual(['20 … 30', 'November … December', '2026 … 2028']);
    await sheet.turn(2, '2028');
    expect(sheet.shown()).toEqual(['1 … 10', 'January … February', '2026 … 2028']);
    expect(sheet.chosen()).toEqual(momentOf(2028, 1, 10));
  });

  it('keep the day while February only passes, and whatever is turned at once', async () => {
    const sheet = await open({ value: momentOf(2027, 0, 31) });
    await sheet.turn(1, 'February');
    await sheet.turn(1, 'March');
    expect(sheet.chosen()).toEqual(momentOf(2027, 2, 31));
    sheet.turn(0, '30');
    sheet.turn(2, '2029');
    expect(sheet.chosen()).toEqual(momentOf(2029, 2, 30));
  });

  it('set a time of day by the clock of twelve hours', async () => {
    const sheet = await open({ wheels: 'time', value: momentOf(2027, 0, 1, 0, 5) });
    expect(sheet.shown()).toEqual(['12 … 11', '00 … 59', 'AM … PM']);
    await sheet.turn(2, 'PM');
    expect(sheet.chosen()).toEqual(momentOf(2027, 0, 1, 12, 5));
    await sheet.turn(0, '9');
    await sheet.turn(1, '30');
    expect(sheet.chosen()).toEqual(momentOf(2027, 0, 1, 21, 30));
  });
});
