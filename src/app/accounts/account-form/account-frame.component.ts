import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { TranslatePipe } from '@ngx-translate/core';
import { FormTitleComponent } from '../../common/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';

/** Layout of the pages on which signed-in users edit account data: a header, a heading and the form as content. */
@Component({
  selector: 'app-account-frame',
  imports: [FormTitleComponent, HeaderWithBackarrowComponent, IonContent, IonHeader],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="title()" />
    </ion-header>
    <ion-content>
      <app-form-title [formTitle]="heading()" />
      <div class="velmo-page"><ng-content /></div>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class AccountFrameComponent {
  readonly title = input.required<string>();
  readonly heading = input.required<string>();
}

/** Save and cancel buttons at the end of an account form. */
@Component({
  selector: 'app-save-or-cancel',
  imports: [IonButton, TranslatePipe],
  template: `
    <ion-button type="submit" expand="block">{{ 'forms.buttons.save.label' | translate }}</ion-button>
    <ion-button fill="clear" class="velmo-leave" (click)="dismiss.emit()">
      {{ 'forms.buttons.cancel.label' | translate }}
    </ion-button>
  `,
})
export class SaveOrCancelComponent {
  readonly dismiss = output();
}
