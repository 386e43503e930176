import { Component, computed, effect, input, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonRouterLink } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { PortalContentBannerItem } from '../api/portal-content';
import { isStill } from '../device/motion';
import { environment } from '../settings';

const STAY = 4000;
/** How far a finger travels to turn the slide. */
const SWIPE = 40;

/**
 * The department's banners, one at a time; they change by themselves until somebody takes them in hand, by the dots or by
 * a swipe. Those who listen find the texts of all, one after the other: none goes while it is read.
 */
@Component({
  selector: 'app-banner-carousel',
  imports: [IonButton, IonRouterLink, RouterLink, TranslatePipe],
  template: `
    @if (items().length) {
      <article
        class="velmo-card"
        (touchstart)="touchedAt = $event.touches[0].clientX"
        (touchend)="swipe($event)"
        (focusin)="isRead.set(isSeen($event))"
        (focusout)="isRead.set(false)"
      >
        @for (item of items(); track $index) {
          <img [class.current]="$index === current()" [src]="baseUrl + item.imageUrl" alt="" />
          <h2 [class.current]="$index === current()">{{ item.content }}</h2>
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
            [attr.aria-current]="$index === current()"
            (click)="stay($index)"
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

  readonly position = signal(0);
  readonly current = computed(() => Math.min(this.position(), this.items().length - 1));
  /** While the button has the focus nothing turns, unless it was only tapped. */
  protected readonly isRead = signal(false);
  protected readonly isSeen = (event: Event) =>
    !document.documentElement.matches('.tapped') && (event.composedPath()[0] as Element).matches(':focus-visible');
  private readonly isChosen = signal(false);
  touchedAt = 0;

  constructor() {
    effect((onCleanup) => {
      const next = (this.current() + 1) % this.items().length;
      if (this.items().length < 2 || this.isRead() || this.isChosen() || isStill()) return;
      const timer = setTimeout(() => this.position.set(next), STAY);
      onCleanup(() => clearTimeout(timer));
    });
  }

  swipe(event: TouchEvent) {
    const way = event.changedTouches[0].clientX - this.touchedAt;
    if (Math.abs(way) < SWIPE) return;
    const towardsNext = way < 0 === (document.dir !== 'rtl');
    const position = this.current() + (towardsNext ? 1 : -1);
    this.stay(Math.min(Math.max(position, 0), this.items().length - 1));
  }

  protected stay(position: number) {
    this.position.set(position);
    this.isChosen.set(true);
  }
}
