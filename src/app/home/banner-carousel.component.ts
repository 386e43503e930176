import { Component, computed, effect, input, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { PortalContentBannerItem } from '../api/portal-content';
import { PlainTextDirective } from '../common/page/plain-text.directive';
import { prefersReducedMotion } from '../device/reduced-motion';
import { environment } from '../settings';

const SLIDE_DURATION = 4000;
/** Minimum distance of a swipe that changes the banner, in pixels. */
const MIN_SWIPE_DISTANCE = 40;

/**
 * Shows the department's banners one after the other, until the user selects a banner or swipes.
 *
 * Screen readers can read the texts of all banners, so that no text disappears while it is read.
 */
@Component({
  selector: 'app-banner-carousel',
  imports: [IonButton, IonRouterLink, PlainTextDirective, RouterLink, TranslatePipe],
  template: `
    @if (items().length) {
      <article
        class="velmo-card"
        (touchstart)="touchStartX = $event.touches[0].clientX"
        (touchend)="onTouchEnd($event)"
        (focusin)="hasKeyboardFocus.set(isKeyboardFocus($event))"
        (focusout)="hasKeyboardFocus.set(false)"
      >
        @for (item of items(); track $index) {
          <img [class.current]="$index === currentIndex()" [src]="baseUrl + item.imageUrl" alt="" />
          <h2 [class.current]="$index === currentIndex()"><bdi [appPlainText]="item.content"></bdi></h2>
        }
        <ion-button routerLink="/e-services">{{ 'buttons.homepageInfo.label' | translate }}</ion-button>
      </article>
    }
    @if (items().length > 1) {
      <div class="dots">
        @for (item of items(); track $index) {
          <button
            type="button"
            [attr.aria-label]="item.content || $index + 1"
            [attr.aria-current]="$index === currentIndex()"
            (click)="selectBanner($index)"
          ></button>
        }
      </div>
    }
  `,
  styleUrl: './banner-carousel.component.css',
})
export class BannerCarouselComponent {
  readonly baseUrl = environment.baseUrl;
  readonly items = input.required<PortalContentBannerItem[]>();

  readonly selectedIndex = signal(0);
  /** Index of the visible banner. The list can become shorter when it is loaded again. */
  readonly currentIndex = computed(() => Math.min(this.selectedIndex(), this.items().length - 1));
  /** Whether the button on the banner has the keyboard focus. During this time, the banner does not change. */
  protected readonly hasKeyboardFocus = signal(false);
  protected readonly isKeyboardFocus = (event: Event) => (event.composedPath()[0] as Element).matches(':focus-visible');
  private readonly isStopped = signal(false);
  touchStartX = 0;

  constructor() {
    effect((onCleanup) => {
      const nextIndex = (this.currentIndex() + 1) % this.items().length;
      const isPaused = this.hasKeyboardFocus() || this.isStopped() || prefersReducedMotion();
      if (isPaused || this.items().length < 2) return;
      const timer = setTimeout(() => this.selectedIndex.set(nextIndex), SLIDE_DURATION);
      onCleanup(() => clearTimeout(timer));
    });
  }

  onTouchEnd(event: TouchEvent) {
    const distance = event.changedTouches[0].clientX - this.touchStartX;
    // In Arabic, the next banner is on the left, so a swipe to the right shows it.
    const forwardDistance = document.dir === 'rtl' ? distance : -distance;
    if (forwardDistance > MIN_SWIPE_DISTANCE) this.selectBanner(this.currentIndex() + 1);
    if (forwardDistance < -MIN_SWIPE_DISTANCE) this.selectBanner(this.currentIndex() - 1);
  }

  /** Shows a banner and stops the automatic change of banners. */
  protected selectBanner(bannerIndex: number) {
    const lastIndex = this.items().length - 1;
    this.selectedIndex.set(Math.min(Math.max(bannerIndex, 0), lastIndex));
    this.isStopped.set(true);
  }
}
