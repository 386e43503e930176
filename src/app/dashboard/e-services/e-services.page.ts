import { Component, inject } from '@angular/core';
import { RouterLink, Routes } from '@angular/router';
import { IonButton, IonContent, IonIcon, IonRouterLinkWithHref } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { RequestTargetsClient } from '../../api/request-targets';
import { HeaderActionsComponent } from '../../common/chrome/header-actions.component';
import { MiniLogoComponent } from '../../common/chrome/mini-logo.component';
import { CommonService } from '../../common/common.service';
import { DataPage } from '../../common/page/data-page';
import { LoadedDirective } from '../../common/page/loaded.directive';

/** Start page of the services, on which the user selects a target group, such as individuals. */
@Component({
  selector: 'app-e-services',
  imports: [
    HeaderActionsComponent,
    IonButton,
    IonContent,
    IonIcon,
    IonRouterLinkWithHref,
    LoadedDirective,
    MiniLogoComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './e-services.page.html',
  styleUrl: './e-services.page.css',
})
export class EServicesPage extends DataPage {
  private readonly client = inject(RequestTargetsClient);
  private readonly commonService = inject(CommonService);

  readonly requestGroups = this.createLoader(() => this.client.getRequestTargets());

  protected loadPageData() {
    this.requestGroups.load();
  }

  navigateBack() {
    this.commonService.goBackPage();
  }
}

export const EServicesPageModule: Routes = [
  { path: '', component: EServicesPage },
  { path: 'cards', loadChildren: () => import('../cards/cards.page').then((page) => page.CardsPageModule) },
];
