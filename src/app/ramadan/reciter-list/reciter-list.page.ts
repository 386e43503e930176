/*
 * Lists the reader sessions of one mosque page by page and takes the heading from the same data.
 * The mosque's id from the route filters each request, and the rows loader holds the result. There
 * is no separate request for the mosque: its name, location and link are computed from the first
 * loaded session. Page changes go from the pager through the base class to loadListPage. Each
 * session has its own rating bar, tied to the session's id and not to the reciter.
 */
import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { RamadanKarsaReadersClient, RamadanKarsaReadersRecord } from '../../api/ramadan-karsa-readers';
import { toWebUrl } from '../../common/web-urls';
import { CommonService } from '../../common/common.service';
import { CoverComponent } from '../frame/cover.component';
import { RamadanListPage } from '../frame/ramadan-list-page';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { RamadanPagerComponent } from '../frame/ramadan-pager.component';
import { RatingBarComponent } from '../frame/rating-bar.component';
import { DateAndTimeComponent } from '../frame/date-and-time.component';

/** Page that lists the Quran reciters of a mosque, with the dates on which they lead the prayers. */
@Component({
  selector: 'app-reciter-list',
  imports: [
    CoverComponent,
    IonIcon,
    RamadanPageComponent,
    RamadanPagerComponent,
    RatingBarComponent,
    TranslatePipe,
    DateAndTimeComponent,
  ],
  template: `
    <app-ramadan-page title="ramdan.labels.reciterList" [hasHomeIcon]="true" [loader]="rows">
      @if (mosque(); as mosque) {
        <button type="button" (click)="commonService.openInAppBrowserInSystem(toWebUrl(mosque.link))">
          <span class="velmo-card-title">{{ mosque.name }}</span>
          <span class="place"><ion-icon name="location-outline" aria-hidden="true" />{{ mosque.location }}</span>
        </button>
      }
      @for (session of rows.items(); track session.id) {
        <article class="velmo-card">
          <app-cover [files]="session.readerResponse?.documents?.['photo']" />
          <div>
            <h2>{{ session.readerResponse?.name }}</h2>
            <app-when [date]="session.date" [time]="session.date && session.time" />
          </div>
          <app-rating-bar
            entityName="qz_readersession"
            [entityId]="session.id"
            [subject]="session.readerResponse?.name"
          />
        </article>
      } @empty {
        <p class="velmo-card velmo-empty">{{ 'not-found.noItemsFound' | translate }}</p>
      }
      <app-ramadan-pager [loader]="rows" (pageChange)="onPaginationChange($event)" />
    </app-ramadan-page>
  `,
  styles: `
    button {
      min-height: var(--velmo-touch);
      padding: 0;
      border: 0;
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
    }
    .velmo-card-title {
      font-size: var(--velmo-text-xl);
    }
    .place {
      display: inline-flex;
      gap: var(--velmo-space-1);
      align-items: center;
    }
    article > div {
      padding: var(--velmo-space-4);
    }
    h2 {
      font-size: var(--velmo-text-lg);
    }
  `,
})
export class ReciterListPage extends RamadanListPage<RamadanKarsaReadersRecord> {
  private readonly client = inject(RamadanKarsaReadersClient);
  protected readonly commonService = inject(CommonService);
  /**
   * Makes the imported function available to the template, which converts the mosque's link with
   * it when the heading is clicked.
   */
  protected readonly toWebUrl = toWebUrl;
  /**
   * Read once when the page is created, and used as the mosque filter for every page of the list.
   */
  private readonly id: string = inject(ActivatedRoute).snapshot.params['id'];

  /**
   * The loader supplies the page number and size; the mosque id stays the same, so paging cannot
   * leave the selected mosque.
   */
  readonly rows = this.createPagedLoader((pageIndex, pageSize) =>
    this.client.getKarsaReadersByMosqueOrReaders({ pageSize, pageIndex, mosque: this.id }),
  );
  /** Name and location of the mosque. All entries of the list belong to the same mosque, so the first one is enough. */
  readonly mosque = computed(() => {
    // Handles both a list that has not loaded and an empty one: the first session is then
    // undefined, and the optional accesses below carry this through to the check.
    const firstSession = this.rows.items()?.[0];
    const name = firstSession?.mosque?.label;
    const location = firstSession?.mosqueResponse?.location;
    // The heading needs both texts. A session with a mosque label but no location gives undefined,
    // and the template leaves out the whole button instead of showing half of it.
    if (!name || !location) return undefined;
    // The link is not part of the check above, so the heading also appears for a mosque without
    // one.
    return { name, location, link: firstSession?.mosqueResponse?.urllink };
  });

  /**
   * Only the rows need loading, because the mosque heading is recomputed when the items change.
   */
  protected loadListPage(pageIndex: number) {
    return this.rows.load(pageIndex);
  }
}

/**
 * The id that the page reads comes from 'reciter-list/:id' in ramadan.routes.ts, since the empty
 * path here defines no parameter.
 */
export const ReciterListPageModule: Routes = [{ path: '', component: ReciterListPage }];
