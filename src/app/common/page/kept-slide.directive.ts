import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';

/** Leaves the slide in sight that was chosen, when its page comes back in another language or the phone is turned. */
@Directive({ selector: 'ion-segment-view[appKeptSlide]' })
export class KeptSlideDirective {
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
