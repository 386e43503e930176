import { DOCUMENT, inject, Injectable } from '@angular/core';
import { InterpolationParameters, TranslateService } from '@ngx-translate/core';
import { Page } from '../../api/shared';

/** The response of a search: a complete list, one page of a longer list, or nothing if the search has no results. */
export type SearchResult = unknown[] | Page<unknown> | null | undefined;

/** Time after which the user has probably stopped typing, in milliseconds. */
const TYPING_PAUSE = 700;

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

  /**
   * Translates a message and announces it to screen readers. Waits until the user has stopped typing, because each key
   * press interrupts the screen reader.
   */
  announceMessage(translationKey: string, params?: InterpolationParameters) {
    this.clearAnnouncement();
    // Screen readers ignore everything behind an open modal.
    this.moveLiveRegionIntoTopModal();
    this.timer = setTimeout(() => {
      this.liveRegion.textContent = this.translate.instant(translationKey, params);
    }, TYPING_PAUSE);
  }

  /** Moves the live region into the top modal, or back to the page if no modal is open. */
  private moveLiveRegionIntoTopModal() {
    const openModals = [...this.document.querySelectorAll('ion-modal.show-modal')];
    const container = openModals.at(-1) ?? this.document.body;
    if (this.liveRegion.parentElement !== container) container.append(this.liveRegion);
  }

  /** Announces the number of search results, and the visible page if there are several. */
  announceResultCount(searchResult: SearchResult) {
    const { items, totalCountRecords, pageIndex, pageSize } = toPage(searchResult);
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

function toPage(searchResult: SearchResult): Partial<Page<unknown>> {
  const isCompleteList = Array.isArray(searchResult);
  return isCompleteList ? { items: searchResult } : (searchResult ?? {});
}
