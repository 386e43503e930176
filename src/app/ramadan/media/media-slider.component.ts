import {
  afterNextRender,
  Component,
  DestroyRef,
  ElementRef,
  inject,
  input,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import Swiper from 'swiper';
import { Pagination } from 'swiper/modules';
import { MediaRecord } from '../../api/media';
import { OptionItem } from '../../api/shared';
import { CoverComponent } from '../frame/cover.component';

/** Slider with the latest media of one type. Its heading links to the complete list. */
@Component({
  selector: 'app-media-slider',
  imports: [CoverComponent, IonRouterLinkWithHref, RouterLink, TranslatePipe],
  template: `
    @if (type(); as type) {
      <h2>
        <a [routerLink]="['/ramadan/media-listing', type.value]">
          {{ type.label }}
          <span>{{ 'ramdan.labels.viewAll' | translate }}</span>
        </a>
      </h2>
    }
    @if (data().length) {
      <div class="swiper" #slides>
        <div class="swiper-wrapper">
          @for (item of data(); track item) {
            <a class="swiper-slide velmo-card" [routerLink]="['/ramadan/media-details', item.id]">
              <app-cover [files]="item.documents?.['photo']" [isVideo]="isVideo()" />
              <span class="velmo-card-title">{{ item.name }}</span>
            </a>
          }
        </div>
        <div class="swiper-pagination"></div>
      </div>
    } @else {
      <p class="velmo-card velmo-empty" role="status">{{ 'not-found.no-items' | translate }}</p>
    }
  `,
  styleUrl: './media-slider.component.css',
  // Turns off encapsulation, because scoped styles do not apply to the elements that Swiper creates.
  encapsulation: ViewEncapsulation.None,
})
export class MediaSliderComponent {
  /** Type of the media, shown as the heading. If it is missing in the back office, the slider has no heading. */
  readonly type = input<OptionItem>();
  readonly data = input.required<MediaRecord[]>();
  readonly isVideo = input(false);

  private readonly slides = viewChild<ElementRef<HTMLElement>>('slides');

  constructor() {
    const destroyed = inject(DestroyRef);
    afterNextRender(() => {
      const element = this.slides()?.nativeElement;
      if (!element) return;
      const hasSeveralSlides = this.data().length > 1;
      const swiper = new Swiper(element, {
        modules: [Pagination],
        speed: 400,
        spaceBetween: 20,
        loop: hasSeveralSlides,
        slidesPerView: hasSeveralSlides ? 1.3 : 1,
        breakpoints: hasSeveralSlides ? { 600: { slidesPerView: 2.5 }, 900: { slidesPerView: 3.5 } } : {},
        pagination: { el: '.swiper-pagination', clickable: true },
      });
      destroyed.onDestroy(() => swiper.destroy());
    });
  }
}
