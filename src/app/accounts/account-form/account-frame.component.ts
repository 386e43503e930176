import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { TranslatePipe } from '@ngx-translate/core';
import { FormTitleComponent } from '../../shell/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../shell/chrome/header-with-backarrow.component';
import { SkeletonLoaderComponent } from '../../shell/skeleton-loader.component';

/** The frame of the pages on which signed-in people change their account; the form stands in its content. */
@Component({
  selector: 'app-account-frame',
  imports: [FormTitleComponent, HeaderWithBackarrowComponent, IonContent, IonHeader, SkeletonLoaderComponent],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="title()" />
    </ion-header>
    <ion-content>
      <app-form-title [formTitle]="heading()" />
      @if (loading()) {
        <app-skeleton-loader type="form-with-banner" />
      } @else {
        <div class="velmo-page"><ng-content /></div>
      }
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class AccountFrameComponent {
  readonly title = input.required<string>();
  readonly heading = input.required<string>();
  readonly loading = input(false);
}

/** The end of these forms. */
@Component({
  selector: 'app-save-or-cancel',
  imports: [IonButton, TranslatePipe],
  template: `
    <ion-button type="submit" expand="block">{{ 'forms.buttons.save.label' | translate }}</ion-button>
    <ion-button fill="clear" expand="block" (click)="dismiss.emit()">
      {{ 'forms.buttons.cancel.label' | translate }}
    </ion-button>
  `,
})
export class SaveOrCancelComponent {
  readonly dismiss = output();
}
