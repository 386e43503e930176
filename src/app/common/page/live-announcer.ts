import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { Page } from '../../api/shared';

/** What a search brings: a list, or one page of a longer one. */
export type SearchResult = unknown[] | Page<unknown> | null | undefined;

/** The next letter that somebody types would cut off what is said at once. */
const ANNOUNCEMENT_DELAY = 700;

/** Tells those who listen what others see happen. They hear only what changes in a place that was there before. */
@Injectable({ providedIn: 'root' })
export class LiveAnnouncer {
  private readonly document = inject(DOCUMENT);
  private readonly translate = inject(TranslateService);
  private readonly liveRegion = this.document.createElement('p');
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    this.liveRegion.className = 'velmo-unseen';
    this.liveRegion.ariaLive = 'polite';
    this.document.body.append(this.liveRegion);
  }

  announce(key: string, params?: object) {
    this.clear();
    // what lies behind a dialog is not heard
    const container = [...this.document.querySelectorAll('ion-modal.show-modal')].pop() ?? this.document.body;
    if (this.liveRegion.parentElement !== container) container.append(this.liveRegion);
    this.timer = setTimeout(
      () => (this.liveRegion.textContent = this.translate.instant(key, params as never)),
      ANNOUNCEMENT_DELAY,
    );
  }

  /** How much a search has found, and which page of it is shown. */
  announceResults(result: SearchResult) {
    const { items, totalCountRecords, pageIndex, pageSize } = Array.isArray(result)
      ? { items: result }
      : (result ?? {});
    const count = totalCountRecords ?? items?.length ?? 0;
    const last = Math.ceil(count / (pageSize || count || 1));
    this.announce(last > 1 ? 'ariaLabels.pageFound' : 'ariaLabels.resultsFound', { count, page: pageIndex, last });
  }

  clear() {
    clearTimeout(this.timer);
    this.liveRegion.textContent = '';
  }
}
