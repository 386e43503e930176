import { Component, inject, OnDestroy, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '../../device/platform.service';
import { CommonService } from '../common.service';
import { RatingService } from './rating.service';
import { StarRatingComponent } from './star-rating.component';

/** Modal that asks the user to rate the app when they leave the Ramadan mode. */
@Component({
  selector: 'app-rating-app-model',
  imports: [IonButton, IonContent, StarRatingComponent, TranslatePipe],
  template: `
    <ion-content class="velmo-ramadan">
      <div class="velmo-message">
        <img class="velmo-ramadan-logo" src="assets/images/ramdan-app/logo.svg" alt="" />
        <h2>{{ 'ramdan.labels.likeApp' | translate }}</h2>
        <p>{{ 'ramdan.labels.quickRating' | translate }}</p>
        <app-star-rating [label]="'ramdan.labels.likeApp' | translate" [rate]="rate()" (rated)="rate.set($event)" />
        <ion-button [disabled]="!rate()" (click)="submitRating()">{{ 'ramdan.labels.done' | translate }}</ion-button>
        <ion-button fill="outline" (click)="closeAndLeaveRamadanMode()">{{
          'ramdan.labels.notNow' | translate
        }}</ion-button>
      </div>
    </ion-content>
  `,
  styles: `
    ion-content {
      --background: var(--ramadan-page);
      --color: var(--ramadan-ink);
    }
    .velmo-message {
      align-content: center;
      min-height: 100%;
      padding-inline: var(--velmo-side);
    }
  `,
})
export class RatingAppModelComponent implements OnDestroy {
  private readonly ratings = inject(RatingService);
  private readonly commonService = inject(CommonService);
  private readonly modals = inject(ModalController);
  private readonly backButton = inject(PlatformService).registerBackButtonHandler(9999, () =>
    this.closeAndLeaveRamadanMode(),
  );

  readonly rate = signal(0);

  ngOnDestroy() {
    this.backButton.unsubscribe();
  }

  submitRating() {
    if (!this.rate()) return;
    this.commonService.setLocalStorage('lastRateShown', Date.now());
    this.ratings.submitRating(this.rate()).then(() => this.closeAndLeaveRamadanMode());
  }

  closeAndLeaveRamadanMode() {
    this.modals.dismiss();
    this.commonService.leaveRamadanMode();
  }
}
