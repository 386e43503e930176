/*
 * Loads a short list of media for the given type and turns it into a Swiper slider once its
 * elements exist. The type input determines the request, the heading's link and the video marking.
 * When the loaded list is not empty, the template renders the slides element, and the effect in
 * the constructor then attaches Swiper to it. The effect also removes the old slider before it
 * builds another one.
 */
import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import Swiper from 'swiper';
import { Pagination } from 'swiper/modules';
import { MediaClient } from '../../api/media';
import { OptionItem } from '../../api/shared';
import { DataTab } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';
import { CoverComponent } from '../frame/cover.component';
import { VIDEO } from '../media-types';

/** Slider with the latest media of one type. Its heading links to the complete list. */
@Component({
  selector: 'app-media-slider',
  imports: [CoverComponent, IonRouterLinkWithHref, LoadedDirective, RouterLink, TranslatePipe],
  template: `
    <h2>
      <a [routerLink]="['/ramadan/media-listing', type().value]">
        {{ type().label }}
        <span>{{ 'ramdan.labels.viewAll' | translate }}</span>
      </a>
    </h2>
    <ng-container *appLoaded="media; skeleton: 'card'; let media">
      @if (media?.length) {
        <div class="swiper" #slides>
          <div class="swiper-wrapper">
            @for (item of media; track item.id) {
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
    </ng-container>
  `,
  styleUrl: './media-slider.component.css',
  // Turns off encapsulation, because scoped styles do not apply to the elements that Swiper creates.
  encapsulation: ViewEncapsulation.None,
})
export class MediaSliderComponent extends DataTab {
  private readonly client = inject(MediaClient);

  readonly type = input.required<OptionItem>();
  protected readonly isVideo = computed(() => String(this.type().value) === VIDEO);

  /**
   * Asks for the first page with seven items, since the heading leads to the rest. A missing page
   * or item list becomes an empty array, for which the template shows the "no items" text.
   */
  readonly media = this.createLoader((type: unknown) =>
    this.client.getMediaByType({ type, pageIndex: 1, pageSize: 7 }).pipe(map((page) => page?.items ?? [])),
  );
  /**
   * Undefined as long as the template has not rendered the slider, which includes the case of an
   * empty list.
   */
  private readonly slides = viewChild<ElementRef<HTMLElement>>('slides');

  constructor() {
    super();
    // Swiper measures and changes real elements, so it must start after rendering. The effect
    // reads the slides element and the media value, and runs again when either changes.
    afterRenderEffect((onCleanup) => {
      const element = this.slides()?.nativeElement;
      if (!element) return;
      // The value cannot be missing here, because the template renders the slides element only for
      // a list with at least one item.
      const swiper = this.createSwiper(element, this.media.value()!.length > 1);
      // Runs before the next pass of the effect and when the component is destroyed. Without it,
      // old Swiper instances would keep their listeners and compete for the same element.
      onCleanup(() => swiper.destroy());
    });
  }

  protected loadPageData() {
    // The type is a required input, so this must not run before Angular has set the inputs;
    // reading it earlier throws an error.
    this.media.load(this.type().value);
  }

  /** Makes the slides swipeable. A part of the next slide is visible, and wide screens show more slides. */
  private createSwiper(element: HTMLElement, hasSeveralSlides: boolean) {
    // The keys are minimum widths in pixels. With several slides, a width of 500 shows 1.3 slides,
    // 750 shows 2.5 and 1000 shows 3.5. A single slide gets no breakpoints and fills the full
    // width at every size.
    const slidesOnWideScreens = { 600: { slidesPerView: 2.5 }, 900: { slidesPerView: 3.5 } };
    // The pagination selector also matches other sliders on the same page. By default, Swiper then
    // picks the match inside its own element, so each slider needs its own pagination element
    // within the container.
    return new Swiper(element, {
      modules: [Pagination],
      speed: 400,
      spaceBetween: 20,
      loop: hasSeveralSlides,
      slidesPerView: hasSeveralSlides ? 1.3 : 1,
      breakpoints: hasSeveralSlides ? slidesOnWideScreens : {},
      pagination: { el: '.swiper-pagination', clickable: true },
    });
  }
}
