import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { TranslatePipe } from '@ngx-translate/core';
import { FormTitleComponent } from '../../common/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../common/chrome/header-with-backarrow.component';
import { LoadedDirective, LoadState } from '../../common/page/loaded.directive';

/** Layout of the pages on which signed-in users edit account data: a header, a heading and the form as content. */
@Component({
  selector: 'app-account-frame',
  imports: [FormTitleComponent, HeaderWithBackarrowComponent, IonContent, IonHeader, LoadedDirective],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="title()" />
    </ion-header>
    <ion-content>
      <app-form-title [formTitle]="heading()" />
      <ng-container *appLoaded="fields(); skeleton: 'form-with-banner'">
        <div *appLoaded="record(); skeleton: 'form-with-banner'" class="velmo-page"><ng-content /></div>
      </ng-container>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class AccountFrameComponent {
  readonly title = input.required<string>();
  readonly heading = input.required<string>();
  readonly fields = input<LoadState<unknown>>();
  /** Loading state of the account or member that the user edits. */
  readonly record = input<LoadState<unknown>>();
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
