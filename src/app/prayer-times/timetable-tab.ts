import { Directive } from '@angular/core';
import { Observable } from 'rxjs';
import { Model } from '../forms/definition';
import { TimesTab } from './times-tab';

/** One value of a day: the key of its caption, and what stands beside it. */
export interface Cell {
  caption: string;
  text?: string;
  marked?: boolean;
}

/** The prayer times of many days, which can be printed. */
@Directive()
export abstract class TimetableTab<T> extends TimesTab<T[]> {
  readonly rows = this.searches((city: string, filter: Model) => this.read(city, filter));

  protected abstract read(city: string, filter: Model): Observable<T[] | null>;

  /** The day that a row tells of. */
  abstract dateOf(row: Partial<T>): Date | string | undefined;

  /** What a day tells; a cell without a text is left out. `day` counts from 1. */
  abstract cells(row: Partial<T>, day: number): Cell[];
}
