import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { createUaeDate } from '../../api/core/uae-time';
import { FormService } from '../../forms/form.service';
import { toPersonBody } from './person';

it('toPersonBody() keeps the date of birth and replaces its time of day with noon', () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient()] });
  const person = { gender: { value: 1, label: 'Female' }, dateOfBirth: createUaeDate(1990, 4, 2, 1, 30).toISOString() };
  const expectedBody = { gender: 1, dateOfBirth: createUaeDate(1990, 4, 2) };
  expect(toPersonBody(person, TestBed.inject(FormService))).toEqual(expectedBody);
});
