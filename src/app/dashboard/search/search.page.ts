import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonContent, IonHeader, IonIcon, IonInput } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { chevronForwardOutline, search } from 'ionicons/icons';
import { settings } from '../../settings';
import { AuthService } from '../../shell/auth.service';
import { HeaderWithBackarrowComponent } from '../../shell/chrome/header-with-backarrow.component';
import { CommonService } from '../../shell/common.service';
import entries from './service-search-entries.json';

interface Entry {
  serviceName: string;
  url?: string;
  /** The live chat, which is no page of the app. */
  externalLink?: boolean;
  /** Only these roles find the entry. */
  roleCanSubmit?: string[];
}

const ServiceSearchEntries: readonly Entry[] = entries;
const RIGHT_TO_LEFT_MARK = '\u200F';

/** Finds services and pages by a part of their name, in both languages at once. */
@Component({
  selector: 'app-search',
  imports: [HeaderWithBackarrowComponent, IonContent, IonHeader, IonIcon, IonInput, TranslatePipe],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="'dashboard.search.label' | translate" />
    </ion-header>
    <ion-content>
      <div class="velmo-page">
        <ion-input
          fill="outline"
          type="search"
          [clearInput]="true"
          [placeholder]="'dashboard.search.label' | translate"
          [attr.aria-label]="'dashboard.search.label' | translate"
          [value]="keyword()"
          (ionInput)="search($event.detail.value ?? '')"
        >
          <ion-icon slot="start" name="search" aria-hidden="true" />
        </ion-input>
        @if (keyword()) {
          <div class="velmo-card">
            @for (entry of results(); track $index) {
              <button type="button" class="velmo-request velmo-found" (click)="open(entry)">
                <span>{{ entry.serviceName }}</span>
                <ion-icon class="velmo-arrow" name="chevron-forward-outline" aria-hidden="true" />
              </button>
            } @empty {
              <p class="velmo-empty">{{ 'not-found.no-items' | translate }}</p>
            }
          </div>
        }
      </div>
    </ion-content>
  `,
  styles: 'ion-input { margin-block-end: var(--velmo-space-4); }',
})
export class SearchPage {
  private readonly commonService = inject(CommonService);
  private readonly contact = toSignal(inject(AuthService).contact);

  readonly keyword = signal('');
  readonly results = computed(() => {
    const keyword = this.keyword().toLowerCase();
    const role = String(this.contact()?.role?.value);
    return ServiceSearchEntries.filter(
      ({ serviceName, roleCanSubmit }) =>
        serviceName.toLowerCase().includes(keyword) && this.commonService.checkRole(roleCanSubmit, role),
    );
  });

  constructor() {
    addIcons({ chevronForwardOutline, search });
  }

  ionViewWillEnter() {
    this.keyword.set('');
  }

  search(keyword: string) {
    this.keyword.set(keyword.replace(RIGHT_TO_LEFT_MARK, ''));
  }

  open({ url, externalLink }: Entry) {
    if (externalLink) this.commonService.openInAppBrowser(settings.liveChatPage);
    else this.commonService.openNextPage(url!);
  }
}

export const SearchPageModule: Routes = [{ path: '', component: SearchPage }];
