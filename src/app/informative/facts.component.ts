import { formatDate } from '@angular/common';
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The key of a caption, and what stands beside it. */
export type Fact = readonly [caption: string, value?: string | number | null];

/** What a page tells about one record. */
export type Facts<T> = (record: T) => (Fact | false)[];

export const dayOf = (date?: Date) => date && formatDate(date, 'dd/MM/yyyy', 'en');

/** The facts about a record, one below the other. */
@Component({
  selector: 'app-facts',
  imports: [TranslatePipe],
  template: `
    <dl>
      @for (fact of shown(); track fact[0]) {
        <dt>{{ fact[0] | translate }}</dt>
        <dd>
          <bdi>{{ fact[1] || missing() }}</bdi>
        </dd>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
    }
    :host(.velmo-card) {
      padding: var(--velmo-space-4);
    }
    dl {
      display: grid;
      grid-template-columns: fit-content(45%) 1fr;
      gap: var(--velmo-space-1) var(--velmo-space-3);
      margin: 0;
      line-height: var(--velmo-leading-tight);
    }
    dt {
      color: var(--velmo-muted);
    }
    dd {
      margin: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class FactsComponent<T> {
  readonly of = input.required<T>();
  readonly facts = input.required<Facts<T>>();
  /** What stands for a missing value; without it the whole fact is left out. */
  readonly missing = input('');

  protected readonly shown = computed(
    () => this.facts()(this.of()).filter((fact) => fact && (fact[1] || this.missing())) as Fact[],
  );
}
