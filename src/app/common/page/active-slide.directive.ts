import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

let directiveCount = 0;

/**
 * Keeps the selected slide visible when the phone is rotated, or when the user returns to the page in another language.
 * Also creates unique IDs for the slides, because Ionic searches them in the whole document, which may contain several
 * pages of the same kind.
 *
 *     <ion-segment-button [contentId]="slides.id + 0" />
 *     <ion-segment-view #slides="appKeptSlide" appKeptSlide><ion-segment-content [id]="slides.id + 0" /></ion-segment-view>
 */
@Directive({ selector: 'ion-segment-view[appKeptSlide]', exportAs: 'appKeptSlide' })
export class ActiveSlideDirective {
  readonly id = `slides-${directiveCount++}-`;
  private readonly view: HTMLElement = inject(ElementRef).nativeElement;
  private width = 0;

  constructor() {
    const resize = new ResizeObserver(([{ contentRect }]) => {
      if (contentRect.width !== this.width) this.scrollToActiveSlide();
      this.width = contentRect.width;
    });
    resize.observe(this.view);
    inject(DestroyRef).onDestroy(() => resize.disconnect());
  }

  private scrollToActiveSlide() {
    const activeSlide = this.view.querySelector(':scope > :not([inert])');
    if (!activeSlide) return;
    const distance = activeSlide.getBoundingClientRect().left - this.view.getBoundingClientRect().left;
    this.view.scrollLeft += distance;
  }
}
