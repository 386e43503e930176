import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Page } from '../../api/shared';

/** What a search brings: a list, or one page of a longer one. */
export type Found = unknown[] | Page<unknown> | null | undefined;

/** The next letter that somebody types would cut off what is said at once. */
const PAUSE = 700;

/** Tells those who listen what others see happen. They hear only what changes in a place that was there before. */
@Injectable({ providedIn: 'root' })
export class Announcer {
  private readonly document = inject(DOCUMENT);
  private readonly translate = inject(TranslateService);
  private readonly place = this.document.createElement('p');
  private waiting?: ReturnType<typeof setTimeout>;

  constructor() {
    this.place.className = 'velmo-unseen';
    this.place.ariaLive = 'polite';
    this.document.body.append(this.place);
  }

  say(key: string, params?: object) {
    this.forget();
    // what lies behind a dialog is not heard
    const shown = [...this.document.querySelectorAll('ion-modal.show-modal')].pop() ?? this.document.body;
    if (this.place.parentElement !== shown) shown.append(this.place);
    this.waiting = setTimeout(() => (this.place.textContent = this.translate.instant(key, params as never)), PAUSE);
  }

  /** How much a search has found, and which page of it is shown. */
  tell(found: Found) {
    const { items, totalCountRecords, pageIndex, pageSize } = Array.isArray(found) ? { items: found } : (found ?? {});
    const count = totalCountRecords ?? items?.length ?? 0;
    const last = Math.ceil(count / (pageSize || count || 1));
    this.say(last > 1 ? 'ariaLabels.pageFound' : 'ariaLabels.resultsFound', { count, page: pageIndex, last });
  }

  forget() {
    clearTimeout(this.waiting);
    this.place.textContent = '';
  }
}
