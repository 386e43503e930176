import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { createUaeDate, formatUaeDate } from '../../api/core/uae-time';
import { pastDateBounds } from '../dates';
import { dateField, timeField } from '../form-definition';
import { FormFieldsModule } from '../form-fields.module';
import { SheetsService } from '../sheets/sheets.service';

@Component({
  imports: [FormFieldsModule],
  template: `<app-form [form]="form" [fields]="fields" [model]="model" />`,
})
class Page {
  readonly form = new FormGroup({});
  readonly fields = [
    dateField('eventStartDate', ''),
    dateField('eventEndDate', ''),
    timeField('eventTimeFrom', ''),
    timeField('eventTimeTo', ''),
    dateField('dateOfBirth', '', pastDateBounds(18)),
    dateField('birthdayDate', '', { ...pastDateBounds(), yearsBack: 30 }),
  ];
  readonly model = {};
}

it('The date picker of an empty field opens at a date within the bounds and not before the start of the period', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: +createUaeDate(2026, 11, 20, 8, 53) + 7000 });
  const chooseDate = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: SheetsService, useValue: { openDateSheet: chooseDate } }],
  });
  const fixture = TestBed.createComponent(Page);
  fixture.autoDetectChanges();
  const opensAt = async (field: number, chosen?: Date) => {
    chooseDate.mockResolvedValue(chosen);
    fixture.nativeElement.querySelectorAll('app-calendar-field button')[field].click();
    await fixture.whenStable();
    return chooseDate.mock.lastCall![0].value;
  };
  const [start, end, from, to] = [0, 1, 2, 3];
  expect(await opensAt(end)).toEqual(new Date());
  expect(await opensAt(start, createUaeDate(2026, 11, 1))).toEqual(new Date());
  // The start date is in the past, so the end date still opens at today.
  expect(await opensAt(end)).toEqual(new Date());
  await opensAt(start, createUaeDate(2027, 2, 1));
  expect(await opensAt(end)).toEqual(createUaeDate(2027, 2, 1));

  expect(await opensAt(to)).toEqual(createUaeDate(2026, 11, 20, 8));
  await opensAt(from, createUaeDate(2026, 11, 20, 9, 30));
  expect(await opensAt(to)).toEqual(createUaeDate(2026, 11, 20, 9, 30));

  expect([formatUaeDate(await opensAt(4)), formatUaeDate(await opensAt(5))]).toEqual(['20/12/2008', '20/12/1996']);
  vi.useRealTimers();
});
