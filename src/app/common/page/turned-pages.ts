import { afterNextRender, effect, ElementRef, inject, Injector } from '@angular/core';
import type { PagedLoad } from './data-page';

/** Leads whoever has turned to another page of a list to its first entry, once it is there. */
export function followTurns(load: PagedLoad<unknown>, entry: string) {
  const page: Element | undefined = inject(ElementRef, { optional: true })?.nativeElement;
  const injector = inject(Injector);
  const lead = () => page?.querySelector(entry)?.scrollIntoView({ block: 'nearest' });
  effect(() => {
    load.pageIndex();
    if (load.isPressed) afterNextRender(lead, { injector });
  });
}
