import { Component, computed, DOCUMENT, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { map, tap } from 'rxjs';
import { DynamicClient } from '../api/dynamic';
import { PortalContentClient } from '../api/portal-content';
import { HeaderActionsComponent } from '../common/chrome/header-actions.component';
import { CommonService } from '../common/common.service';
import { LanguageService } from '../common/language.service';
import { DataPage } from '../common/page/data-page';
import { LoadedDirective } from '../common/page/loaded.directive';
import { settings } from '../settings';
import { BannerCarouselComponent } from './banner-carousel.component';

/** Home page with the banners and the most important links. */
@Component({
  selector: 'app-banner',
  imports: [BannerCarouselComponent, HeaderActionsComponent, IonContent, IonIcon, LoadedDirective, TranslatePipe],
  templateUrl: './banner.page.html',
  styleUrl: './banner.page.css',
})
export class BannerPage extends DataPage {
  private readonly document = inject(DOCUMENT);
  private readonly commonService = inject(CommonService);
  private readonly language = inject(LanguageService);
  private readonly dynamicClient = inject(DynamicClient);
  private readonly portalContent = inject(PortalContentClient);

  readonly showsRamadan = toSignal(this.commonService.showRamdanApp);
  private readonly ramadan = this.createLoader(() =>
    this.dynamicClient.getRamadanPublish().pipe(
      map((response) => !!response?.publish),
      tap((isPublished) => this.commonService.showRamdanApp.next(isPublished)),
    ),
  );
  readonly banners = this.createLoader(() => this.portalContent.getBannerContent());

  private readonly ramadanCard = {
    picture: 'ramdan-app/new-home-logo.svg',
    tint: '#e1f3ff',
    title: 'ramdan.labels.ramadanKarsa',
    text: 'ramdan.labels.ramadanKarsaDesc',
    tooltip: 'ariaLabels.ramadanKarsaDesc',
    open: () => this.openRamadanSection(),
  };
  private readonly permanentCards = [
    {
      picture: 'home/04.svg',
      tint: '#e3eeee',
      title: 'header.04.title',
      text: 'ramdan.labels.04Desc',
      tooltip: 'header.generateCase.label',
      open: () => this.openComplaintsWebsite(),
    },
    {
      picture: 'fancybox.svg',
      tint: '#f7e9c9',
      title: 'identity.velmoPrayerTime.title',
      text: 'ramdan.labels.prayerTimeKarsaDesc',
      tooltip: 'identity.velmoPrayerTime.title',
      open: () => this.openPrayerTimesStorePage(),
    },
  ];
  readonly cards = computed(() =>
    this.showsRamadan() ? [this.ramadanCard, ...this.permanentCards] : this.permanentCards,
  );

  protected loadPageData() {
    this.ramadan.load();
    this.banners.load();
  }

  openRamadanSection() {
    this.commonService.setLocalStorage('isRamdanApp', true);
    this.document.body.classList.add('ramdanApp');
    this.commonService.openNextPage('/ramadan/landing-page');
  }

  openComplaintsWebsite() {
    const { url, entity } = settings.complaints;
    const lang = this.language.getCurrentLang();
    this.commonService.openInAppBrowserInSystem(`${url}?entity=${entity}&lang=${lang}`);
  }

  openPrayerTimesStorePage() {
    const { ios, android } = settings.stores.prayerTimes;
    this.commonService.openInAppBrowserInSystem(this.commonService.isIOSPlatform() ? ios : android);
  }
}

export const BannerPageModule: Routes = [{ path: '', component: BannerPage }];
