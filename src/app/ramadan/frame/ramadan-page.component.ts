import { Component, inject, input } from '@angular/core';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { CommonService } from '../../common/common.service';
import { LoadedDirective, LoadState } from '../../common/page/loaded.directive';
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
    LoadedDirective,
    LogoContainerComponent,
    PageLayoutComponent,
    TranslatePipe,
  ],
  // a browser would show the key of the title, and read it out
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
        <ng-container *appLoaded="loader(); skeleton: skeleton(); keepContent: keepContent()"
          ><ng-content
        /></ng-container>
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
  /** What the page waits for, with a placeholder of the kind `skeleton`. */
  readonly loader = input<LoadState<unknown>>();
  readonly skeleton = input('services');
  /** What is shown stays while the next answer is awaited. */
  readonly keepContent = input(false);

  protected readonly isPhone = inject(CommonService).isPhone();
}
