import { Component, computed, effect, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonContent, IonHeader, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { AuthService } from '../../common/auth/auth.service';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { CommonService } from '../../common/common.service';
import { containsWords, getSearchWords } from '../../common/input-normalization';
import { LiveAnnouncer } from '../../common/page/live-announcer';
import { SearchBoxComponent } from '../../common/page/search-box.component';
import { settings } from '../../settings';
import entries from './service-search-entries.json';

interface SearchEntry {
  serviceName: string;
  url?: string;
  /** Whether the search result opens the live chat, which is an external page. */
  externalLink?: boolean;
  /** Roles of the users who can find this page in the search. If missing, all users can find it. */
  roleCanSubmit?: string[];
}

const ServiceSearchEntries: readonly SearchEntry[] = entries;

/** Page that searches the services and pages of the app by name, in Arabic and English. */
@Component({
  selector: 'app-search',
  imports: [HeaderWithBackarrowComponent, IonContent, IonHeader, IonIcon, SearchBoxComponent, TranslatePipe],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="'dashboard.search.label' | translate" />
    </ion-header>
    <ion-content>
      <div class="velmo-page">
        <app-search-box [label]="'dashboard.search.label' | translate" [(query)]="keyword" />
        @if (results(); as entries) {
          <div class="velmo-card">
            @for (entry of entries; track $index) {
              <button type="button" class="velmo-request velmo-found" (click)="openSearchResult(entry)">
                <span>{{ entry.serviceName }}</span>
                <ion-icon class="velmo-arrow" name="chevron-forward" aria-hidden="true" />
              </button>
            } @empty {
              <p class="velmo-empty">{{ 'not-found.no-items' | translate }}</p>
            }
          </div>
        }
      </div>
    </ion-content>
  `,
})
export class SearchPage {
  private readonly commonService = inject(CommonService);
  private readonly contact = toSignal(inject(AuthService).contact);
  private readonly liveAnnouncer = inject(LiveAnnouncer);

  private readonly searchBox = viewChild.required(SearchBoxComponent);
  readonly keyword = signal('');
  /** Search results, or `undefined` if the search field is empty. */
  readonly results = computed(() => {
    const words = getSearchWords(this.keyword());
    if (!words.length) return undefined;
    const role = String(this.contact()?.role?.value);
    return ServiceSearchEntries.filter(
      ({ serviceName, roleCanSubmit }) =>
        containsWords(serviceName, words) && this.commonService.checkRole(roleCanSubmit, role),
    );
  });

  constructor() {
    effect(() => {
      const results = this.results();
      if (results) this.liveAnnouncer.announceResultCount(results);
      else this.liveAnnouncer.clearAnnouncement();
    });
  }

  /** Focuses the search field, unless the user returns to their search results. */
  ionViewDidEnter() {
    if (!this.keyword()) this.searchBox().focus();
  }

  ionViewWillLeave() {
    this.liveAnnouncer.clearAnnouncement();
  }

  openSearchResult({ url, externalLink }: SearchEntry) {
    if (externalLink) this.commonService.openInAppBrowser(settings.liveChatPage);
    else this.commonService.openNextPage(url!);
  }
}

export const SearchPageModule: Routes = [{ path: '', component: SearchPage }];
