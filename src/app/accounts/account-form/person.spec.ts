import { provideHttpClient } from '@angular/common/http';
import { TestBed } from '@angular/core/testing';
import { FormService } from '../../forms/form.service';
import { sentPerson } from './person';

it('sends the day of birth that the form shows, whatever hour was told with it', () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient()] });
  const person = { gender: { value: 1, label: 'Female' }, dateOfBirth: new Date(1990, 4, 2, 1, 30).toISOString() };
  const sent = { gender: 1, dateOfBirth: new Date(1990, 4, 2, 12) };
  expect(sentPerson(person, TestBed.inject(FormService))).toEqual(sent);
});
