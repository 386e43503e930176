import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { PortalContentBannerItem } from '../api/portal-content';
import { BannerCarouselComponent } from './banner-carousel.component';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function createCarousel() {
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [provideRouter([]), provideTranslateService()] });
  const fixture = TestBed.createComponent(BannerCarouselComponent);
  fixture.componentRef.setInput(
    'items',
    ['one', 'two', ''].map((content) => new PortalContentBannerItem({ content })),
  );
  const element: HTMLElement = fixture.nativeElement;
  const getHeadingAfter = (time: number) => {
    fixture.detectChanges();
    vi.advanceTimersByTime(time);
    fixture.detectChanges();
    return element.querySelector('h2.current')!.textContent;
  };
  return { element, getHeadingAfter };
}

it('BannerCarouselComponent shows the next banner every four seconds until the user selects one', () => {
  const { element, getHeadingAfter } = createCarousel();
  expect([getHeadingAfter(3999), getHeadingAfter(1), getHeadingAfter(4000), getHeadingAfter(4000)]).toEqual([
    'one',
    'two',
    '',
    'one',
  ]);
  const dots = [...element.querySelectorAll<HTMLElement>('.dots button')];
  expect(dots.map((dot) => dot.getAttribute('aria-label'))).toEqual(['one', 'two', '3']);
  dots[1].click();
  expect(getHeadingAfter(20_000)).toBe('two');
});

it('BannerCarouselComponent does not change the banner if the user prefers reduced motion', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }));
  expect(createCarousel().getHeadingAfter(20_000)).toBe('one');
});
