import { Component, inject, signal } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonAccordion, IonAccordionGroup, IonIcon, IonItem, IonLabel, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { RamadanEventsClient } from '../../api/ramadan-events';
import { DataPage, skipEmptyResponse } from '../../common/page/data-page';
import { settings } from '../../settings';
import { RamadanPageComponent } from '../frame/ramadan-page.component';

const { islamic, community } = settings.ramadanCategories;

/** Page that lists the categories of the Ramadan events. */
@Component({
  selector: 'app-events-catagories',
  imports: [
    IonAccordion,
    IonAccordionGroup,
    IonIcon,
    IonItem,
    IonLabel,
    IonRouterLinkWithHref,
    RamadanPageComponent,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    <app-ramadan-page
      title="ramdan.labels.events"
      logo="assets/images/ramdan-app/events.svg"
      skeleton="events"
      [hasEventIcon]="true"
      [loader]="categories"
    >
      <ion-accordion-group [value]="expandedCategory()" (ionChange)="expandedCategory.set($event.detail.value)">
        @for (category of categories.value(); track category.categoryId) {
          <ion-accordion [value]="category.categoryId ?? ''">
            <ion-item slot="header">
              <ion-icon slot="start" aria-hidden="true" [src]="getImage(category.categoryId)" />
              <ion-label>{{ category.category }}</ion-label>
            </ion-item>
            <div slot="content">
              @for (group of category.categoryDetails; track group.categoryDetailsId) {
                <a class="velmo-choice" [routerLink]="['/ramadan/catagory-listing', group.categoryDetailsId]">{{
                  group.categoryDetails
                }}</a>
              }
            </div>
          </ion-accordion>
        } @empty {
          <p class="velmo-card velmo-empty">{{ 'not-found.noItemsFound' | translate }}</p>
        }
      </ion-accordion-group>
    </app-ramadan-page>
  `,
  styles: `
    ion-accordion {
      margin-block-end: var(--velmo-space-3);
    }
    ion-icon {
      margin-inline-end: var(--velmo-space-3);
      color: var(--ramadan-ink);
    }
    [slot='content'] {
      padding-inline: var(--velmo-space-4);
    }
  `,
})
export class EventsCatagoriesPage extends DataPage {
  private readonly client = inject(RamadanEventsClient);

  readonly categories = this.createLoader(() => this.client.getEventCategory().pipe(skipEmptyResponse()));

  readonly expandedCategory = signal<string | undefined>(undefined);

  protected loadPageData() {
    this.categories.load();
  }

  getImage(categoryId?: string) {
    if (categoryId === islamic) return 'assets/images/ramdan-app/islamic-icon.svg';
    if (categoryId === community) return 'assets/images/ramdan-app/community.svg';
    return 'assets/images/ramdan-app/charity.svg';
  }
}

export const EventsCatagoriesPageModule: Routes = [{ path: '', component: EventsCatagoriesPage }];
