import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { counted, Facts } from '../../../common/page/facts.component';
import { LoadedDirective } from '../../../common/page/loaded.directive';
import { ModalService, swipeable } from '../../../common/page/modal.service';
import { PagerComponent } from '../../../common/page/pager.component';
import { ChoiceCardComponent } from '../../request-form/choice-card.component';
import { LandDetailsComponent } from './land-details.component';
import { Plot, PlotCatalogue } from './plot-catalogue';

/** The plots on offer. A tap on one chooses it; its details open on a page of their own. */
@Component({
  selector: 'app-plot-list',
  imports: [ChoiceCardComponent, IonButton, LoadedDirective, PagerComponent, TranslatePipe],
  template: `
    @let catalogue = this.catalogue();
    <div #top>
      @if (!catalogue.locked()) {
        <p class="hint">{{ 'forms.labels.hintToSelectLand' | translate }}</p>
      }
    </div>
    <ng-container *appLoaded="catalogue.shown(); keeps: true">
      @for (plot of catalogue.plots(); track plot.id) {
        <app-choice-card
          [of]="plot"
          [facts]="facts"
          [chosen]="catalogue.locked() || plot.id === catalogue.chosen()"
          [locked]="catalogue.locked()"
          (choose)="catalogue.toggle(plot)"
        >
          @if (plot.id) {
            @let label = 'forms.labels.showDetails' | translate;
            <ion-button fill="clear" attr.aria-label="{{ label }} {{ plot.landNumber }}" (click)="showDetails(plot)">
              {{ label }}
            </ion-button>
          }
        </app-choice-card>
      }
      @if (!catalogue.plots().length) {
        <p class="velmo-card velmo-empty">{{ 'not-found.no-items' | translate }}</p>
      }
      @if (!catalogue.locked()) {
        <app-pager [of]="catalogue.list" (pageChange)="catalogue.filter($event); top.scrollIntoView()" />
      }
    </ng-container>
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: var(--velmo-space-5);
    }
    ion-button {
      --padding-start: 0;
      position: relative;
      z-index: 1;
    }
  `,
})
export class PlotListComponent {
  private readonly modals = inject(ModalService);
  private readonly translate = inject(TranslateService);

  readonly catalogue = input.required<PlotCatalogue>();

  protected readonly facts: Facts<Plot> = (plot) => [
    ['forms.labels.landNo', plot.landNumber],
    ['forms.labels.region', plot.region?.label],
    ['forms.labels.totalArea', counted(plot.totalArea)],
    ['forms.labels.totalAreaInSquare', counted(plot.totalAreaInSquare)],
    ['forms.labels.longitudeCoordinates', plot.longitudeCoordinates],
    ['forms.labels.displayCoordinates', plot.displayCoordinates],
  ];

  protected async showDetails({ id }: Plot) {
    const landDetails = await this.catalogue().read(id);
    if (!landDetails) return;
    const name = this.translate.instant('forms.labels.landDetails');
    await this.modals.open(LandDetailsComponent, name, {
      componentProps: { landDetails },
      cssClass: 'land-details',
      ...swipeable,
    });
  }
}
