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
    <p *appLoaded="rows; keepContent: true; let rows">keeps {{ rows ?? 'none' }}</p>
    <p *appLoaded="undefined">free</p>
  `,
})
class TestPage {
  response = new Subject<string>();
  readonly rows = new DataLoader(() => (this.response = new Subject()));
}

it('an element with appLoaded shows a placeholder, an error message or the value, and shows the old value again after a failed call', () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(TestPage);
  const { componentInstance: page, nativeElement: element } = fixture;
  const getVisibleTexts = () => {
    fixture.detectChanges();
    return [...element.querySelectorAll('p, [role=status]')].map((part) =>
      part.role === 'alert' ? '!' : part.role && part.localName === 'p' ? '∅' : part.role ? '…' : part.textContent,
    );
  };
  expect(getVisibleTexts(), 'before the first API call').toEqual(['free']);
  page.rows.load();
  expect(getVisibleTexts()).toEqual(['…', '…', 'free']);
  page.response.error('lost');
  expect(getVisibleTexts()).toEqual(['!', '!', 'free']);
  page.rows.load();
  page.response.complete();
  expect(getVisibleTexts(), 'after an empty response').toEqual(['∅', '∅', 'free']);
  page.rows.load();
  page.response.next('one');
  expect(getVisibleTexts()).toEqual(['one', 'keeps one', 'free']);
  page.rows.load();
  expect(getVisibleTexts()).toEqual(['…', 'keeps one', 'free']);
  page.response.error('lost');
  expect(getVisibleTexts()).toEqual(['one', 'keeps one', 'free']);
});
