import { Directive, inject, input, TemplateRef } from '@angular/core';
import type { FilteredListPage } from './filtered-list-page';

/** Template for one entry of a list: `<article *appRow="let mosque of this">`. */
@Directive({ selector: '[appRow]' })
export class RowDirective<T> {
  readonly template = inject<TemplateRef<{ $implicit: T }>>(TemplateRef);
  /** The parent page. Its type tells the template compiler the type of the list entries. */
  readonly appRowOf = input.required<FilteredListPage<T>>();

  static ngTemplateContextGuard<T>(_: RowDirective<T>, context: unknown): context is { $implicit: T } {
    return !!context;
  }
}
