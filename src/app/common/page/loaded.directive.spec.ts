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
    <p *appLoaded="rows; keepContent: true; let rows">kept {{ rows ?? 'none' }}</p>
    <p *appLoaded="undefined">free</p>
  `,
})
class TestPage {
  question = new Subject<string>();
  readonly rows = new DataLoader(() => (this.question = new Subject()));
}

it('shows a placeholder, the failure or the content, and never takes away what was shown', () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(TestPage);
  const { componentInstance: page, nativeElement: element } = fixture;
  const shown = () => {
    fixture.detectChanges();
    return [...element.querySelectorAll('p, [role=status]')].map((part) =>
      part.role === 'alert' ? '!' : part.role && part.localName === 'p' ? '∅' : part.role ? '…' : part.textContent,
    );
  };
  expect(shown(), 'nothing was asked').toEqual(['free']);
  page.rows.load();
  expect(shown()).toEqual(['…', '…', 'free']);
  page.question.error('lost');
  expect(shown()).toEqual(['!', '!', 'free']);
  page.rows.load();
  page.question.complete();
  expect(shown(), 'an answer without content').toEqual(['∅', '∅', 'free']);
  page.rows.load();
  page.question.next('one');
  expect(shown()).toEqual(['one', 'kept one', 'free']);
  page.rows.load();
  expect(shown()).toEqual(['…', 'kept one', 'free']);
  page.question.error('lost');
  expect(shown()).toEqual(['one', 'kept one', 'free']);
});
