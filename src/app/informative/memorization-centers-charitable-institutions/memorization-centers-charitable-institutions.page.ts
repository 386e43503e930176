import { AfterViewInit, Component, viewChildren } from '@angular/core';
import { Routes } from '@angular/router';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { TabDirective, TabsComponent } from '../tabs.component';
import { CentersComponent } from './centers.component';

/** Page with the Islamic centres and the Quran memorization centres. Each tab loads its list when the user opens it. */
@Component({
  selector: 'app-memorization-centers-charitable-institutions',
  imports: [CentersComponent, InformativePageComponent, TabDirective, TabsComponent],
  template: `
    <app-informative-page title="header.memorizationCentersAndCharitableInstitutions.label">
      <app-tabs (opened)="centers()[$event].loadPageData()">
        <ng-template appTab="forms.labels.islamicCenters">
          <app-centers [organizationType]="266990001" />
        </ng-template>
        <ng-template appTab="forms.labels.HolyQuranMemorizationCenters">
          <app-centers [organizationType]="266990002" />
        </ng-template>
      </app-tabs>
    </app-informative-page>
  `,
})
export class MemorizationCentersCharitableInstitutionsPage implements AfterViewInit {
  readonly centers = viewChildren(CentersComponent);

  ngAfterViewInit() {
    this.centers()[0].loadPageData();
  }
}

export const MemorizationCentersCharitableInstitutionsPageModule: Routes = [
  { path: '', component: MemorizationCentersCharitableInstitutionsPage },
];
