import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

let views = 0;

/**
 * Leaves the slide in sight that was chosen, when its page comes back in another language or the phone is turned. The
 * kit looks for slides in the whole document, where pages of one kind may wait: `id` begins the names of these alone.
 *
 *     <ion-segment-button [contentId]="slides.id + 0" />
 *     <ion-segment-view #slides="appKeptSlide" appKeptSlide><ion-segment-content [id]="slides.id + 0" /></ion-segment-view>
 */
@Directive({ selector: 'ion-segment-view[appKeptSlide]', exportAs: 'appKeptSlide' })
export class KeptSlideDirective {
  readonly id = `slides-${views++}-`;
  private readonly view: HTMLElement = inject(ElementRef).nativeElement;
  private width = 0;

  constructor() {
    const resize = new ResizeObserver(([{ contentRect }]) => {
      if (contentRect.width !== this.width) this.align();
      this.width = contentRect.width;
    });
    resize.observe(this.view);
    inject(DestroyRef).onDestroy(() => resize.disconnect());
  }

  private align() {
    const chosen = this.view.querySelector(':scope > :not([inert])');
    if (chosen) this.view.scrollLeft += chosen.getBoundingClientRect().left - this.view.getBoundingClientRect().left;
  }
}
