import { Component, inject, input } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../shell/common.service';
import { SkeletonLoaderComponent } from '../../shell/skeleton-loader.component';
import { HeaderComponent } from './header.component';
import { LogoContainerComponent } from './logo-container.component';
import { PageLayoutComponent } from './page-layout.component';

/** A page of the Ramadan companion: its header above whatever it holds. */
@Component({
  selector: 'app-ramadan-page',
  imports: [
    HeaderComponent,
    IonContent,
    IonHeader,
    LogoContainerComponent,
    PageLayoutComponent,
    SkeletonLoaderComponent,
    TranslatePipe,
  ],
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
        @if (loading()) {
          <app-skeleton-loader [type]="skeleton()" />
        } @else {
          <ng-content />
        }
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
  /** The key of the title. */
  readonly title = input.required<string>();
  readonly hasEventIcon = input(false);
  /** Leads home from here; only on phones. */
  readonly hasHomeIcon = input(false);
  readonly logo = input('');
  /** Shows a placeholder of the kind `skeleton` instead. */
  readonly loading = input(false);
  readonly skeleton = input('services');

  protected readonly isPhone = inject(CommonService).isPhone();
}
