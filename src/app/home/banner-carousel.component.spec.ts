import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { provideTranslateService } from '@ngx-translate/core';
import { PortalContentBannerItem } from '../api/portal-content';
import { BannerCarouselComponent } from './banner-carousel.component';

it('turns the banners, until somebody chooses one', () => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [provideRouter([]), provideTranslateService()] });
  const fixture = TestBed.createComponent(BannerCarouselComponent);
  fixture.componentRef.setInput(
    'items',
    ['one', 'two', 'three'].map((content) => new PortalContentBannerItem({ content })),
  );
  const element: HTMLElement = fixture.nativeElement;
  const shownAfter = (time: number) => {
    fixture.detectChanges();
    vi.advanceTimersByTime(time);
    fixture.detectChanges();
    return element.querySelector('h2.current')!.textContent;
  };
  expect([shownAfter(3999), shownAfter(1), shownAfter(4000), shownAfter(4000)]).toEqual(['one', 'two', 'three', 'one']);
  element.querySelectorAll<HTMLElement>('.dots button')[1].click();
  expect(shownAfter(20_000)).toBe('two');
  vi.useRealTimers();
});
