/*
 * Shows an introductory text, a rating bar and the sponsors in three tiers. The text and each tier
 * have their own loader, and the template wraps each in its own loading block, so one part can
 * appear while another is still loading. The position of a tier sets its columns: the first has
 * one, the third has three.
 */
import { Component, inject } from '@angular/core';
import { Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { DynamicClient } from '../../api/dynamic';
import { CommonService } from '../../common/common.service';
import { DataPage, skipEmptyResponse } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { RamadanPageComponent } from '../frame/ramadan-page.component';
import { RatingBarComponent } from '../frame/rating-bar.component';
import { HtmlTextDirective } from '../../common/page/outside-text.directive';

/** Page that introduces the Ramadan section of the app, with its sponsors and a rating. */
@Component({
  selector: 'app-about-ramdan-app',
  imports: [LoadedDirective, RamadanPageComponent, RatingBarComponent, TranslatePipe, HtmlTextDirective],
  template: `
    <app-ramadan-page title="ramdan.labels.aboutUs">
      @if (isPhone) {
        <img
          class="velmo-ramadan-logo"
          src="assets/images/ramdan-app/logo.svg"
          [alt]="'ariaLabels.ramadanKarsaLogoLabel' | translate"
        />
      }
      <div class="velmo-card">
        <ng-container *appLoaded="pages; skeleton: 'ramdan-information'; let pages">
          @if (pages?.[0]?.pageDetails; as text) {
            <p [appOutsideText]="text"></p>
          }
        </ng-container>
        <app-rating-bar />
      </div>
      <h2>{{ 'ramdan.labels.ramdanSpiritDesc' | translate }}</h2>
      @for (tier of tiers; track tier.title) {
        <h3>{{ 'ramdan.labels.' + tier.title | translate }}</h3>
        <ul
          *appLoaded="tier.sponsors; skeleton: 'card'; let sponsors"
          [style.--columns]="$index + 1"
          [style.--height]="tier.height"
        >
          @for (sponsor of sponsors; track sponsor.id) {
            @let logo = sponsor.documents?.['sponsorlogo']?.[0]?.downloadUrl;
            <li>
              @if (isPhone && logo) {
                <img [src]="logo" alt="{{ sponsor.sponsorName }}" />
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

  /**
   * Read once when the page is created. On a phone the page shows its own logo and those of the
   * sponsors; otherwise, or if a sponsor has no logo, the sponsor's name appears as text.
   */
  readonly isPhone = inject(CommonService).isPhone();

  /** Introductory texts of all Ramadan pages. This page shows the first one. */
  readonly pages = this.createLoader(() => this.client.getRamadanPages().pipe(map((pages) => pages ?? [])));
  /** Sponsors by tier, from platinum to bronze. Higher tiers have fewer columns and larger logos. */
  readonly tiers = [
    { title: 'ramdanPlatTitle', height: '87px', sponsors: this.createSponsorLoader(266990000) },
    { title: 'ramdanOtherTitle', height: '67px', sponsors: this.createSponsorLoader(266990001) },
    { title: 'ramdanBronzeTitle', height: '47px', sponsors: this.createSponsorLoader(266990002) },
  ];

  /**
   * Starts four loaders, the texts and the three tiers, without waiting for one before the next. A
   * tier added to `tiers` is loaded here without further changes.
   */
  protected loadPageData() {
    for (const loader of [this.pages, ...this.tiers.map(({ sponsors }) => sponsors)]) loader.load();
  }

  /**
   * Each call creates a separate loader that keeps its category id, so the tiers share no state.
   * The field initializer of `tiers` calls this while the page is being constructed.
   */
  private createSponsorLoader(categoryId: number) {
    return this.createLoader(() => this.client.getRamadanSponsorsByCategory(categoryId).pipe(skipEmptyResponse()));
  }
}

/**
 * A plain route array, despite its name. The empty path shows the page directly at the path of the
 * parent route.
 */
export const AboutRamdanAppPageModule: Routes = [{ path: '', component: AboutRamdanAppPage }];
