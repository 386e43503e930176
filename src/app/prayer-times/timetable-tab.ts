import { afterNextRender, Directive, inject, Injector } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { first, Observable } from 'rxjs';
import { CommonService } from '../common/common.service';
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
  private readonly commonService = inject(CommonService);
  private readonly injector = inject(Injector);

  readonly rows = this.searches((city: string, filter: Model) => this.read(city, filter));
  private readonly loading = toObservable(this.rows.loading);

  protected abstract read(city: string, filter: Model): Observable<T[] | null>;

  /** The day that a row tells of. */
  abstract dateOf(row: Partial<T>): Date | string | undefined;

  /** Prints what the filter says, also what has been chosen there since the last search. */
  print() {
    return this.press(async () => {
      const { rows } = this;
      if (JSON.stringify(rows.question()?.[1]) !== JSON.stringify(this.model())) {
        this.search();
        rows.tellIfFailed();
        await this.ask(this.commonService.covered(this.loading.pipe(first(() => !rows.loading()))));
        if (rows.failed()) return;
      }
      afterNextRender(() => this.commonService.printData(), { injector: this.injector });
    });
  }

  /** What a day tells; a cell without a text is left out. `day` counts from 1. */
  abstract cells(row: Partial<T>, day: number): Cell[];
}
