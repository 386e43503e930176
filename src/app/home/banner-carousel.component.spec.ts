import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { PortalContentBannerItem } from '../api/portal-content';
import { BannerCarouselComponent } from './banner-carousel.component';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function show() {
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [provideRouter([]), provideTranslateService()] });
  const fixture = TestBed.createComponent(BannerCarouselComponent);
  fixture.componentRef.setInput(
    'items',
    ['one', 'two', ''].map((content) => new PortalContentBannerItem({ content })),
  );
  const element: HTMLElement = fixture.nativeElement;
  const shownAfter = (time: number) => {
    fixture.detectChanges();
    vi.advanceTimersByTime(time);
    fixture.detectChanges();
    return element.querySelector('h2.current')!.textContent;
  };
  return { element, shownAfter };
}

it('turns the banners, until somebody chooses one', () => {
  const { element, shownAfter } = show();
  expect([shownAfter(3999), shownAfter(1), shownAfter(4000), shownAfter(4000)]).toEqual(['one', 'two', '', 'one']);
  const dots = [...element.querySelectorAll<HTMLElement>('.dots button')];
  expect(dots.map((dot) => dot.getAttribute('aria-label'))).toEqual(['one', 'two', '3']);
  dots[1].click();
  expect(shownAfter(20_000)).toBe('two');
});

it('keeps them still for those who want less motion', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  expect(show().shownAfter(20_000)).toBe('one');
});
