import { AfterViewInit, Component, viewChildren } from '@angular/core';
import { Routes } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { InformativePageComponent } from '../../common/page/informative-page.component';
import { ShareComponent } from '../share.component';
import { TabDirective, TabsComponent } from '../tabs.component';
import { CirclesComponent, MEN, WOMEN } from './circles.component';

/**
 * Page with the Quran memorization circles of the Tolvane centres. Each tab resets its filter when the user opens it.
 */
@Component({
  selector: 'app-list-quraan-memorization-circles-males-females-at-tolvane-project',
  imports: [CirclesComponent, InformativePageComponent, ShareComponent, TabDirective, TabsComponent, TranslatePipe],
  template: `
    @let title = 'header.quranMemorizationCirclesForMalesAndFemalesAtTolvaneProject.label';
    <app-informative-page [title]="title">
      <app-tabs (opened)="openTab($event)">
        <app-share
          path="list-quraan-memorization-circles-males-females-at-tolvane-project"
          [title]="title | translate"
        />
        <ng-template appTab="forms.labels.tolvaneCenterForMale"><app-circles [gender]="MEN" /></ng-template>
        <ng-template appTab="forms.labels.tolvaneCenterForFemale"><app-circles [gender]="WOMEN" /></ng-template>
      </app-tabs>
    </app-informative-page>
  `,
})
export class ListQuraanMemorizationCirclesMalesFemalesAtTolvaneProjectPage implements AfterViewInit {
  readonly MEN = MEN;
  readonly WOMEN = WOMEN;
  readonly circles = viewChildren(CirclesComponent);

  ngAfterViewInit() {
    this.openTab(0);
  }

  /** Loads the list of a tab without a filter. */
  protected openTab(tabIndex: number) {
    const circles = this.circles()[tabIndex];
    circles.options.load();
    circles.resetFilter();
  }
}

export const ListQuraanMemorizationCirclesMalesFemalesAtTolvaneProjectPageModule: Routes = [
  { path: '', component: ListQuraanMemorizationCirclesMalesFemalesAtTolvaneProjectPage },
];
