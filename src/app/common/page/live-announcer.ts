import { DOCUMENT, inject, Injectable } from '@angular/core';
import { InterpolationParameters, TranslateService } from '@ngx-translate/core';
import { Page } from '../../api/shared';

/** The response of a search: a complete list, or one page of a longer list. */
export type SearchResult = unknown[] | Page<unknown> | null | undefined;

/**
 * Delay of an announcement, in milliseconds. Without the delay, the next key press would interrupt the screen reader.
 */
const ANNOUNCEMENT_DELAY = 700;

/**
 * Announces messages to screen readers. All messages use the same live region, because screen readers ignore a live
 * region that is added together with its text.
 */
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

  announceLanguageChanges() {
    this.translate.onLangChange.subscribe(() => this.announceMessage('ariaLabels.languageChanged'));
  }

  /** Translates a message and announces it to screen readers. */
  announceMessage(translationKey: string, params?: InterpolationParameters) {
    this.clearAnnouncement();
    this.moveLiveRegionIntoTopModal();
    this.timer = setTimeout(() => {
      this.liveRegion.textContent = this.translate.instant(translationKey, params);
    }, ANNOUNCEMENT_DELAY);
  }

  /** Moves the live region into the top modal, because screen readers ignore everything behind a modal. */
  private moveLiveRegionIntoTopModal() {
    const openModals = [...this.document.querySelectorAll('ion-modal.show-modal')];
    const container = openModals.at(-1) ?? this.document.body;
    if (this.liveRegion.parentElement !== container) container.append(this.liveRegion);
  }

  /** Announces the number of search results, and the visible page if there are several. */
  announceResultCount(searchResult: SearchResult) {
    const isCompleteList = !searchResult || Array.isArray(searchResult);
    if (isCompleteList) {
      this.announceMessage('ariaLabels.resultsFound', { count: searchResult?.length ?? 0 });
      return;
    }
    const { items, totalCountRecords, pageIndex, pageSize } = searchResult;
    const count = totalCountRecords ?? items?.length ?? 0;
    const lastPage = pageSize ? Math.ceil(count / pageSize) : 1;
    const hasSeveralPages = lastPage > 1;
    if (hasSeveralPages) this.announceMessage('ariaLabels.pageFound', { count, page: pageIndex, last: lastPage });
    else this.announceMessage('ariaLabels.resultsFound', { count });
  }

  clearAnnouncement() {
    clearTimeout(this.timer);
    this.liveRegion.textContent = '';
  }
}
