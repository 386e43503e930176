import { afterNextRender, ElementRef, inject, Injector } from '@angular/core';

/** Returns a function that scrolls to the first item of a list after the user has opened another page of it. */
export function createScrollToFirstEntry(entrySelector: string): () => void {
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  const injector = inject(Injector);
  const scrollToEntry = () => page?.querySelector(entrySelector)?.scrollIntoView({ block: 'nearest' });
  return () => void afterNextRender(scrollToEntry, { injector });
}
