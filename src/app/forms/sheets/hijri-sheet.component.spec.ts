import { TestBed } from '@angular/core/testing';
import { ModalController } from '@ionic/angular';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import en from '../../../../public/assets/i18n/en.json';
import { HijriSheetComponent } from './hijri-sheet.component';

describe('HijriSheetComponent', () => {
  it('shows the days below their weekdays and rejects a date after the maximum', async () => {
    const modals = { dismiss: vi.fn() };
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: ModalController, useValue: modals }],
    });
    const translate = TestBed.inject(TranslateService);
    translate.setTranslation('en', en);
    translate.use('en');
    const fixture = TestBed.createComponent(HijriSheetComponent);
    fixture.componentRef.setInput('title', 'Date');
    fixture.componentRef.setInput('value', { year: 1445, month: 9, day: 30 });
    fixture.componentRef.setInput('max', { year: 1445, month: 10, day: 20 });
    fixture.autoDetectChanges();
    await fixture.whenStable();

    const element: HTMLElement = fixture.nativeElement;
    const day = (name: string) => element.querySelector<HTMLInputElement>(`[aria-label="${name}"]`)!;
    const pick = async (list: string, value: number) => {
      const select = element.querySelector<HTMLSelectElement>(`select[aria-label="${list}"]`)!;
      select.value = String(value);
      select.dispatchEvent(new Event('change'));
      await fixture.whenStable();
    };
    // 1 Ramadan 1445 was a Monday.
    expect(element.querySelector('.velmo-muted')!.textContent).toBe('Sun');
    expect(day('1-9-1445').parentElement!.style.gridColumnStart).toBe('2');
    expect(day('30-9-1445').checked).toBe(true);

    // The next month has only 29 days.
    const select = element.querySelector('ion-button')!;
    await pick('Month', 10);
    expect(day('29-10-1445').checked).toBe(true);
    expect([day('20-10-1445').disabled, day('21-10-1445').disabled]).toEqual([false, true]);
    select.click();
    await fixture.whenStable();
    expect(element.querySelector('[role=alert]')!.textContent).toContain('Please choose an earlier day');
    expect(modals.dismiss).not.toHaveBeenCalled();

    await pick('Month', 1);
    day('5-1-1445').click();
    select.click();
    expect(modals.dismiss).toHaveBeenCalledWith({ year: 1445, month: 1, day: 5 });
  });
});
