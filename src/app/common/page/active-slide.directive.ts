import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

let directiveCount = 0;

/**
 * Leaves the slide in sight that was chosen, when its page comes back in another language or the phone is turned. The
 * kit looks for slides in the whole document, where pages of one kind may wait: `id` begins the names of these alone.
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
    if (activeSlide)
      this.view.scrollLeft += activeSlide.getBoundingClientRect().left - this.view.getBoundingClientRect().left;
  }
}
