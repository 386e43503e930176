import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormGroup } from '@angular/forms';
import { provideTranslateService } from '@ngx-translate/core';
import { dateText, momentOf } from '../../api/core/clock';
import { past } from '../dates';
import { dateField, timeField } from '../definition';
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
    dateField('dateOfBirth', '', past(18)),
    dateField('birthdayDate', '', { ...past(), yearsBack: 30 }),
  ];
  readonly model = {};
}

it('The wheels of an empty field open where people want them', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: +momentOf(2026, 11, 20, 8, 53) + 7000 });
  const chooseDate = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: SheetsService, useValue: { chooseDate } }],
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
  expect(await opensAt(start, momentOf(2026, 11, 1))).toEqual(new Date());
  // nobody looks for an end in the past
  expect(await opensAt(end)).toEqual(new Date());
  await opensAt(start, momentOf(2027, 2, 1));
  expect(await opensAt(end)).toEqual(momentOf(2027, 2, 1));

  expect(await opensAt(to)).toEqual(momentOf(2026, 11, 20, 8));
  await opensAt(from, momentOf(2026, 11, 20, 9, 30));
  expect(await opensAt(to)).toEqual(momentOf(2026, 11, 20, 9, 30));

  expect([dateText(await opensAt(4)), dateText(await opensAt(5))]).toEqual(['20/12/2008', '20/12/1996']);
  vi.useRealTimers();
});
