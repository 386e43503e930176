import { DOCUMENT, inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';

/** What a search brings: a list, or one page of a longer one. */
export type Found = unknown[] | { items?: unknown[]; totalCountRecords?: number } | null | undefined;

/** Tells those who listen how much a search has found. They hear only what changes in a place that was there before. */
@Injectable({ providedIn: 'root' })
export class ResultAnnouncer {
  private readonly translate = inject(TranslateService);
  private readonly place = inject(DOCUMENT).createElement('p');

  constructor() {
    this.place.className = 'velmo-unseen';
    this.place.ariaLive = 'polite';
    inject(DOCUMENT).body.append(this.place);
  }

  tell(found: Found) {
    const count = Array.isArray(found) ? found.length : (found?.totalCountRecords ?? found?.items?.length ?? 0);
    this.place.textContent = this.translate.instant('ariaLabels.resultsFound', { count });
  }

  forget() {
    this.place.textContent = '';
  }
}
