import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonIcon, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { chevronForward } from 'ionicons/icons';
import { forkJoin } from 'rxjs';
import { DynamicClient } from '../../api/dynamic';
import { RamadanKarsaReadersClient } from '../../api/ramadan-karsa-readers';
import { answered, DataPage } from '../../shell/data-page';
import { RamadanPageComponent } from '../frame/ramadan-page.component';

/** Where the reciters of this Ramadan lead the prayers, by kind of mosque. */
@Component({
  selector: 'app-reciter-catagories',
  imports: [IonIcon, IonRouterLinkWithHref, RamadanPageComponent, RouterLink, TranslatePipe],
  template: `
    <app-ramadan-page
      title="ramdan.labels.karsaReciter"
      logo="assets/images/ramdan-app/reciters.svg"
      skeleton="events"
      [of]="content"
    >
      <div class="velmo-card">
        <h2>{{ 'ramdan.labels.karsaReciter' | translate }}</h2>
        <p>{{ content.answer()?.pages?.[2]?.pageDetails }}</p>
      </div>
      @for (category of content.answer()?.categories; track category.value) {
        <a
          class="velmo-card"
          [routerLink]="['/ramadan/karsa-reciter', category.value]"
          [queryParams]="{ category: category.label }"
        >
          <span class="velmo-card-row">
            <span class="velmo-card-title velmo-grow">{{ category.label }}</span>
            <ion-icon class="velmo-arrow" name="chevron-forward" aria-hidden="true" />
          </span>
        </a>
      }
    </app-ramadan-page>
  `,
  styles: `
    div {
      padding: var(--velmo-space-4);
    }
    p {
      white-space: pre-line;
    }
  `,
})
export class ReciterCatagoriesPage extends DataPage {
  private readonly pages = inject(DynamicClient);
  private readonly client = inject(RamadanKarsaReadersClient);

  /** The pages of the companion, of which the third introduces the reciters, and the kinds of mosques. */
  readonly content = this.loads(() =>
    forkJoin({
      pages: this.pages.getRamadanPages().pipe(answered()),
      categories: this.client.getMosquesCategory().pipe(answered()),
    }),
  );

  constructor() {
    super();
    addIcons({ chevronForward });
  }

  protected load() {
    this.content.ask();
  }
}

export const ReciterCatagoriesPageModule: Routes = [{ path: '', component: ReciterCatagoriesPage }];
