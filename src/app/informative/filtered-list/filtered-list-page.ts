import { Directive, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Observable, of, tap } from 'rxjs';
import { Page } from '../../api/shared';
import { DataPage } from '../../common/page/data-page';
import { ChoiceLists, ChoiceListService, renamed, valueOf } from '../../forms/choice-lists.service';
import { Definition, Model, sourcesOf } from '../../forms/definition';
import { isWrong } from '../../forms/filter.component';

export interface ListDeclaration<T> {
  filter: () => Definition;
  /** One page of everything. */
  all: (page: number, size: number) => Observable<Page<T> | null>;
  /** One page of what fits the filter, which names only what was filled in: the texts, and the values of the choices. */
  search: (filter: Model, page: number, size: number | null) => Observable<Page<T> | null>;
  /** Whether a reset shows everything on the page that the list has come to, not from page 1 on. */
  keepsPage?: boolean;
}

/**
 * A list that the back office filters and sends page by page.
 *
 *     @Component({
 *       template: `
 *         <app-list [page]="this">
 *           <app-facts *appRow="let mosque of this" [of]="mosque" [facts]="facts" />
 *         </app-list>
 *       `,
 *     })
 *     export class MosquesPage extends FilteredListPage<MosqueRecord> {
 *       readonly list: ListDeclaration<MosqueRecord> = { … };
 *     }
 *
 * It begins with everything, also after a reset, and stays as it was left, also in another language. Every search and
 * every turn of a page goes by what the filter holds at that moment, valid or not.
 */
@Directive()
export abstract class FilteredListPage<T> extends DataPage {
  protected readonly choiceLists = inject(ChoiceListService);

  abstract readonly list: ListDeclaration<T>;

  readonly form = signal(new FormGroup({}));
  readonly fields = signal<Definition>([]);
  readonly model = signal<Model>({});

  readonly rows = this.loadsPages(
    (page, size, filter?: Model) => (filter ? this.list.search(filled(filter), page, size) : this.list.all(page, size)),
    this.firstSize(),
  );

  readonly choices = this.loads(() =>
    this.choiceLists.load(sourcesOf(this.list.filter())).pipe(tap((lists) => this.offerAll(lists))),
  );

  override ionViewWillEnter() {
    if (!this.rows.newest) this.clear();
    super.ionViewWillEnter();
  }

  load() {
    this.choices.ask();
    const [page, filter = {}] = this.rows.newest ?? this.beginning();
    this.rows.ask(page, Object.keys(filled(filter)).length ? filter : undefined);
  }

  /** How many entries are asked for until the back office has sent some. */
  protected firstSize() {
    return 10;
  }

  /** What is asked for first. */
  protected beginning(): [page: number, filter?: Model] {
    return [1];
  }

  submit() {
    this.search(1);
  }

  onPaginationChange(page: number) {
    this.search(page);
  }

  resetFilter() {
    this.clear();
    this.rows.ask(this.list.keepsPage ? this.rows.pageIndex() : 1);
  }

  protected search(page: number) {
    // where a day is wrong, a turn of the page goes on with what is on show
    this.rows.ask(page, isWrong(this.form()) ? this.rows.question()?.[1] : { ...this.model() });
  }

  /** Draws the filter as it was in the beginning. */
  clear() {
    this.rows.forget();
    this.form.set(new FormGroup({}));
    this.model.set({});
    this.fields.set(this.list.filter());
    this.offerAll(this.choices.answer() ?? {});
  }

  private offerAll(lists: ChoiceLists) {
    this.choiceLists.offer(this.fields(), sourcesOf(this.fields()), lists);
    this.offer(lists);
  }

  /** Fills the choice fields. What was chosen stays, in the words of the new lists. */
  protected offer(lists: ChoiceLists) {
    const model = { ...this.model() };
    for (const [key, options] of Object.entries(lists)) {
      this.choiceLists.offerOne(this.fields(), key, options, () => of(options));
      if (model[key]) model[key] = renamed(model[key], options);
    }
    this.model.set(model);
  }
}

/** What was filled in, with the values of the choices. */
export const filled = (filter: Model): Model =>
  Object.fromEntries(
    Object.entries(filter)
      .map(([key, value]) => [key, valueOf(value)] as const)
      .filter(([, value]) => value !== undefined),
  );
