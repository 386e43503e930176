import { Component } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { HeaderWithBackarrowComponent } from '../chrome/header-with-backarrow.component';

/** Stands in for a page that is not built yet. */
@Component({
  selector: 'app-coming-soon',
  imports: [HeaderWithBackarrowComponent, IonContent, IonHeader],
  template: `
    <ion-header><app-header-with-backarrow /></ion-header>
    <ion-content><p class="velmo-empty">قريبا / Coming Soon</p></ion-content>
  `,
})
export class ComingSoonPage {}

export const ComingSoonPageModule: Routes = [{ path: '', component: ComingSoonPage }];
