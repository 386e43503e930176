import { Component, computed, inject } from '@angular/core';
import { ActivatedRoute, RouterLink, Routes } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import {
  RamadanKarsaReadersClient,
  RamadanKarsaReadersFilter,
  RamadanKarsaReadersMosqueItem,
} from '../../api/ramadan-karsa-readers';
import { CoverComponent } from '../frame/cover.component';
import { RamadanListPage } from '../frame/ramadan-list-page';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { RamadanPagerComponent } from '../frame/ramadan-pager.component';

/**
 * Page that lists the mosques of one category. Users select a mosque to see who recites the Quran there during Ramadan.
 */
@Component({
  selector: 'app-karsa-reciter',
  imports: [
    CoverComponent,
    IonRouterLinkWithHref,
    RamadanPageComponent,
    RamadanPagerComponent,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    <app-ramadan-page title="ramdan.labels.karsaReciter" [loader]="rows">
      @if (category(); as category) {
        <h2>{{ category }}</h2>
      }
      @for (mosque of mosques(); track mosque) {
        <a class="velmo-card" [routerLink]="['/ramadan/reciter-list', mosque.mosqueId]">
          <app-cover [files]="mosque.documents?.['photo']" />
          <span class="velmo-card-title">{{ mosque.mosqueName }}</span>
        </a>
      } @empty {
        <p class="velmo-card velmo-empty">{{ 'not-found.noItemsFound' | translate }}</p>
      }
      <app-ramadan-pager [loader]="rows" (pageChange)="onPaginationChange($event)" />
    </app-ramadan-page>
  `,
  styles: `
    .velmo-card-title {
      margin: var(--velmo-space-4);
    }
  `,
})
export class KarsaReciterPage extends RamadanListPage<RamadanKarsaReadersMosqueItem> {
  private readonly client = inject(RamadanKarsaReadersClient);
  private readonly id: string = inject(ActivatedRoute).snapshot.params['id'];

  readonly rows = this.createPagedLoader((pageIndex, pageSize) =>
    this.client.getMosques(new RamadanKarsaReadersFilter({ category: this.id, pageIndex, pageSize })),
  );
  protected readonly mosques = computed(() => this.rows.items()?.filter(({ mosqueName }) => mosqueName));
  private readonly categories = this.createLoader(() => this.client.getMosquesCategory());
  readonly category = computed(() => this.categories.value()?.find(({ value }) => String(value) === this.id)?.label);

  protected override loadPageData() {
    this.categories.load();
    super.loadPageData();
  }

  protected loadListPage(pageIndex: number) {
    return this.rows.load(pageIndex);
  }
}

export const KarsaReciterPageModule: Routes = [{ path: '', component: KarsaReciterPage }];
