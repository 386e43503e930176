/*
 * Fills the page from two separate requests: one for the introductory texts and one for the mosque
 * categories. Each has its own loader and its own loading state in the template, so the
 * introduction and the list can appear in either order. Selecting a category opens the reciter
 * page with the category's value as the route parameter.
 */
import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonIcon, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { DynamicClient } from '../../api/dynamic';
import { RamadanKarsaReadersClient } from '../../api/ramadan-karsa-readers';
import { DataPage, skipEmptyResponse } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page on which users select a category of mosques, to find out who recites the Quran there during Ramadan. */
@Component({
  selector: 'app-reciter-catagories',
  imports: [
    IonIcon,
    IonRouterLinkWithHref,
    LoadedDirective,
    RamadanPageComponent,
    RouterLink,
    TranslatePipe,
    HtmlTextDirective,
  ],
  template: `
    <app-ramadan-page title="ramdan.labels.karsaReciter" logo="assets/images/ramdan-app/reciters.svg">
      <div class="velmo-card">
        <h2>{{ 'ramdan.labels.karsaReciter' | translate }}</h2>
        <p *appLoaded="pages; skeleton: 'ramdan-information'; let pages" [appOutsideText]="pages?.[2]?.pageDetails"></p>
      </div>
      <ng-container *appLoaded="categories; skeleton: 'events'; let categories">
        @for (category of categories; track category.value) {
          <a class="velmo-card" [routerLink]="['/ramadan/karsa-reciter', category.value]">
            <span class="velmo-card-row">
              <span class="velmo-card-title velmo-grow">{{ category.label }}</span>
              <ion-icon class="velmo-arrow" name="chevron-forward" aria-hidden="true" />
            </span>
          </a>
        } @empty {
          <p class="velmo-card velmo-empty">{{ 'not-found.noItemsFound' | translate }}</p>
        }
      </ng-container>
    </app-ramadan-page>
  `,
  styles: `
    div {
      padding: var(--velmo-space-4);
    }
  `,
})
export class ReciterCatagoriesPage extends DataPage {
  private readonly dynamicClient = inject(DynamicClient);
  private readonly client = inject(RamadanKarsaReadersClient);

  /** Introductory texts of all Ramadan pages. This page shows the third one. */
  readonly pages = this.createLoader(() => this.dynamicClient.getRamadanPages().pipe(map((pages) => pages ?? [])));
  /**
   * The value of each category becomes part of the link and also identifies its row in the list,
   * so it must be unique. If the list has no entries, the template shows the "no items found"
   * text.
   */
  readonly categories = this.createLoader(() => this.client.getMosquesCategory().pipe(skipEmptyResponse()));

  /**
   * Starts both requests one after the other without waiting for the first, so a slow introduction
   * does not hold back the categories. A loader that is added to this page has to be started here
   * too.
   */
  protected loadPageData() {
    this.pages.load();
    this.categories.load();
  }
}

/**
 * The empty path adds nothing to the address; ramadan.routes.ts mounts the page under
 * 'reciter-category', which differs from the spelling of the class name.
 */
export const ReciterCatagoriesPageModule: Routes = [{ path: '', component: ReciterCatagoriesPage }];
