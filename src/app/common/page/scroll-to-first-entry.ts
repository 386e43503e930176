import { afterNextRender, effect, ElementRef, inject, Injector } from '@angular/core';
import type { PagedDataLoader } from './data-page';

/** Scrolls to the first item when the user opens another page of a list. */
export function scrollToFirstEntry(loader: PagedDataLoader<unknown>, entrySelector: string) {
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  const injector = inject(Injector);
  const scrollToEntry = () => page?.querySelector(entrySelector)?.scrollIntoView({ block: 'nearest' });
  effect(() => {
    // Angular runs this effect again whenever the page number changes.
    loader.pageIndex();
    if (loader.isUserAction) afterNextRender(scrollToEntry, { injector });
  });
}
