/*
 * Drives `LoadedDirective` through one sequence of loads, failures and reloads, and compares the
 * visible texts after each step. Every step starts from the state that the previous one left, so
 * their order matters.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Subject } from 'rxjs';
import { DataLoader } from './data-page';
import { LoadedDirective } from './loaded.directive';

@Component({
  imports: [LoadedDirective],
  template: `
    <p *appLoaded="rows; skeleton: 'services'; let rows">{{ rows ?? 'none' }}</p>
    <p *appLoaded="undefined">free</p>
  `,
})
class TestPage {
  response = new Subject<string>();
  /**
   * Each call gets a new Subject, so `response` must be read after `load` or `reload` to control
   * the latest call.
   */
  readonly rows = new DataLoader((_id: number) => (this.response = new Subject()));
}

it('an element with appLoaded shows a placeholder, an error with "Try again", an empty text or the value', () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(TestPage);
  const { componentInstance: page, nativeElement: element } = fixture;
  const getVisibleTexts = () => {
    fixture.detectChanges();
    // An alert becomes "!", another `p` with a role "∅", and any other element with a role "…".
    return [...element.querySelectorAll('p, [role=status]')].map((part) =>
      part.role === 'alert' ? '!' : part.role && part.localName === 'p' ? '∅' : part.role ? '…' : part.textContent,
    );
  };
  expect(getVisibleTexts(), 'before the first API call').toEqual(['free']);
  page.rows.load(1);
  expect(getVisibleTexts()).toEqual(['…', 'free']);
  page.response.error('lost');
  expect(getVisibleTexts()).toEqual(['!', 'free']);
  element.querySelector('ion-button').click();
  expect(getVisibleTexts()).toEqual(['…', 'free']);
  // Completes the call that the click on "Try again" started, without a value.
  page.response.complete();
  expect(getVisibleTexts(), 'after an empty response').toEqual(['∅', 'free']);
  page.rows.reload();
  page.response.next('one');
  expect(getVisibleTexts()).toEqual(['one', 'free']);
  const paragraph = element.querySelector('p');
  page.rows.reload();
  expect(getVisibleTexts()).toEqual(['one', 'free']);
  // The loader still has its value, so the visible state stays "content" and the view is not
  // rebuilt.
  page.response.error('lost');
  expect(getVisibleTexts()).toEqual(['one', 'free']);
  expect(element.querySelector('p'), 'the element stays, so that it keeps the focus').toBe(paragraph);
  // Unlike a reload, loading another id brings the placeholder back.
  page.rows.load(2);
  expect(getVisibleTexts()).toEqual(['…', 'free']);
});
