import { Component, inject, input } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../common/common.service';
import { LoadedDirective, LoadState } from '../../common/page/loaded.directive';
import { HeaderComponent } from './header.component';
import { LogoContainerComponent } from './logo-container.component';
import { PageLayoutComponent } from './page-layout.component';

/** Layout of the Ramadan pages: header, optional logo and content. */
@Component({
  selector: 'app-ramadan-page',
  imports: [
    HeaderComponent,
    IonContent,
    IonHeader,
    LoadedDirective,
    LogoContainerComponent,
    PageLayoutComponent,
    TranslatePipe,
  ],
  // Removes the HTML attribute `title`, because the browser would show the translation key as a tooltip.
  host: { '[attr.title]': 'null' },
  template: `
    <ion-header>
      <app-header
        [title]="title() | translate"
        [hasEventIcon]="hasEventIcon()"
        [hasHomeIcon]="hasHomeIcon() && isPhone"
      />
    </ion-header>
    <ion-content>
      <app-page-layout>
        <app-logo-container [logo]="logo()" />
        <ng-container *appLoaded="loader(); skeleton: skeleton()"><ng-content /></ng-container>
      </app-page-layout>
    </ion-content>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class RamadanPageComponent {
  /** Translation key of the page title. */
  readonly title = input.required<string>();
  readonly hasEventIcon = input(false);
  /** Whether phones show a link to the Ramadan start page in the header. */
  readonly hasHomeIcon = input(false);
  readonly logo = input('');
  /** Loading state of the data that the page shows. A skeleton is visible until the data has loaded. */
  readonly loader = input<LoadState<unknown>>();
  readonly skeleton = input('services');

  protected readonly isPhone = inject(CommonService).isPhone();
}
