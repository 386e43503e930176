import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin } from 'rxjs';
import { DynamicClient } from '../../api/dynamic';
import { CommonService } from '../../shell/common.service';
import { answered, DataPage } from '../../shell/data-page';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { RatingBarComponent } from '../frame/rating-bar.component';

/** What the Ramadan companion is, who supports it, and what people think of it. */
@Component({
  selector: 'app-about-ramdan-app',
  imports: [RamadanPageComponent, RatingBarComponent, TranslatePipe],
  template: `
    <app-ramadan-page title="ramdan.labels.aboutUs" [of]="content">
      @if (isPhone) {
        <img
          class="logo"
          src="assets/images/ramdan-app/logo.svg"
          [alt]="'ariaLabels.ramadanKarsaLogoLabel' | translate"
        />
      }
      <div class="velmo-card">
        @if (content.answer()?.pages?.[0]?.pageDetails; as text) {
          <p>{{ text }}</p>
        }
        <app-rating-bar />
      </div>
      <h2>{{ 'ramdan.labels.ramdanSpiritDesc' | translate }}</h2>
      @for (tier of tiers; track tier.category) {
        <h3>{{ 'ramdan.labels.' + tier.title | translate }}</h3>
        <ul [style.--columns]="$index + 1" [style.--height]="tier.height">
          @for (sponsor of content.answer()?.sponsors?.[$index]; track sponsor.id) {
            @let logo = sponsor.documents?.['sponsorlogo']?.[0]?.downloadUrl;
            <li>
              @if (isPhone && logo) {
                <img [src]="logo" [alt]="sponsor.sponsorName" />
              } @else {
                {{ sponsor.sponsorName }}
              }
            </li>
          }
        </ul>
      }
    </app-ramadan-page>
  `,
  styleUrl: './about-ramdan-app.page.css',
})
export class AboutRamdanAppPage extends DataPage {
  private readonly client = inject(DynamicClient);

  readonly isPhone = inject(CommonService).isPhone();

  /** The first tier stands in one column, the next in two, the last in three. */
  readonly tiers = [
    { category: 266990000, title: 'ramdanPlatTitle', height: '87px' },
    { category: 266990001, title: 'ramdanOtherTitle', height: '67px' },
    { category: 266990002, title: 'ramdanBronzeTitle', height: '47px' },
  ];

  /** The pages of the companion, of which this is the first, and the sponsors of each tier. */
  readonly content = this.loads(() =>
    forkJoin({
      pages: this.client.getRamadanPages().pipe(answered()),
      sponsors: forkJoin(
        this.tiers.map(({ category }) => this.client.getRamadanSponsorsByCategory(category).pipe(answered())),
      ),
    }),
  );

  protected load() {
    this.content.ask();
  }
}

export const AboutRamdanAppPageModule: Routes = [{ path: '', component: AboutRamdanAppPage }];
