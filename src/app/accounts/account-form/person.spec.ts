import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { momentOf } from '../../api/core/clock';
import { FormService } from '../../forms/form.service';
import { sentPerson } from './person';

it('sends the day of birth that the form shows, whatever hour was told with it', () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient()] });
  const person = { gender: { value: 1, label: 'Female' }, dateOfBirth: momentOf(1990, 4, 2, 1, 30).toISOString() };
  const sent = { gender: 1, dateOfBirth: momentOf(1990, 4, 2) };
  expect(sentPerson(person, TestBed.inject(FormService))).toEqual(sent);
});
