import { NgTemplateOutlet } from '@angular/common';
import { afterNextRender, Component, ElementRef, inject, Injector, input, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { Facts, toNumberText } from '../../../common/page/facts.component';
import { LoadedDirective } from '../../../common/page/loaded.directive';
import { ModalService, swipeToClose } from '../../../common/page/modal.service';
import { PagerComponent } from '../../../common/page/pager.component';
import { SelectableCardComponent } from '../../request-form/selectable-card.component';
import { LandDetailsComponent } from './land-details.component';
import { Plot, PlotCatalogue } from './plot-catalogue';

/** List of plots of land. The user selects a plot or opens its details. */
@Component({
  selector: 'app-plot-list',
  imports: [SelectableCardComponent, IonButton, LoadedDirective, NgTemplateOutlet, PagerComponent, TranslatePipe],
  template: `
    @let catalogue = this.catalogue();
    @let selectedPlot = catalogue.selectedPlot();
    @let isReadOnly = catalogue.isReadOnly();
    <ng-template #card let-plot>
      <app-choice-card
        [record]="plot"
        [facts]="facts"
        [selected]="plot === selectedPlot"
        [disabled]="isReadOnly"
        (toggled)="onPlotClick(plot)"
      >
        @if (plot.id) {
          @let label = 'forms.labels.showDetails' | translate;
          <ion-button fill="clear" attr.aria-label="{{ label }} {{ plot.landNumber }}" (click)="showPlotDetails(plot)">
            {{ label }}
          </ion-button>
        }
      </app-choice-card>
    </ng-template>
    <div #topMarker></div>
    @if (selectedPlot) {
      <ng-container *ngTemplateOutlet="card; context: { $implicit: selectedPlot }" />
    } @else if (catalogue.selectedPlotId()) {
      <ng-container *appLoaded="catalogue.selectedPlotLoader" />
    } @else if (isReadOnly) {
      <p class="velmo-card velmo-empty">{{ 'not-found.no-items' | translate }}</p>
    } @else {
      <p class="hint">{{ 'forms.labels.hintToSelectLand' | translate }}</p>
    }
    @if (!isReadOnly) {
      <ng-container *appLoaded="catalogue.listLoader">
        @for (plot of catalogue.unselectedPlots(); track plot.id) {
          <ng-container *ngTemplateOutlet="card; context: { $implicit: plot }" />
        }
        @if (!catalogue.listLoader.items()?.length) {
          <p class="velmo-card velmo-empty">{{ 'not-found.no-items' | translate }}</p>
        }
        <app-pager
          [loader]="catalogue.listLoader"
          (pageChange)="catalogue.loadFilteredPlotPage($event); topMarker.scrollIntoView()"
        />
      </ng-container>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: var(--velmo-space-5);
    }
    div {
      scroll-margin-block-start: var(--velmo-space-4);
    }
    app-choice-card {
      margin-block-end: var(--velmo-space-3);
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
  private readonly injector = inject(Injector);

  readonly catalogue = input.required<PlotCatalogue>();
  /** Empty element above the list. The page scrolls to this element to show the first plot. */
  private readonly topMarker = viewChild.required<ElementRef<HTMLElement>>('topMarker');

  protected readonly facts: Facts<Plot> = (plot) => [
    ['forms.labels.landNo', plot.landNumber],
    ['forms.labels.region', plot.region?.label],
    ['forms.labels.totalArea', toNumberText(plot.totalArea)],
    ['forms.labels.totalAreaInSquare', toNumberText(plot.totalAreaInSquare)],
    ['forms.labels.longitudeCoordinates', plot.longitudeCoordinates],
    ['forms.labels.displayCoordinates', plot.displayCoordinates],
  ];

  /** Selects or deselects a plot of land, and scrolls to the top of the list, where the selected plot is. */
  protected async onPlotClick(plot: Plot) {
    const previousPlot = this.catalogue().selectedPlot();
    await this.catalogue().togglePlotSelection(plot);
    const hasSelectionChanged = this.catalogue().selectedPlot() !== previousPlot;
    if (hasSelectionChanged) afterNextRender(() => this.focusFirstPlot(), { injector: this.injector });
  }

  private focusFirstPlot() {
    const { nativeElement: topMarker } = this.topMarker();
    topMarker.scrollIntoView();
    const firstPlot = topMarker.nextElementSibling;
    firstPlot?.querySelector('button')?.focus({ preventScroll: true });
  }

  /** Opens a modal with the latest data of a plot of land. */
  protected async showPlotDetails({ id }: Plot) {
    const landDetails = await this.catalogue().loadPlotOrShowError(id!);
    if (!landDetails) return;
    const name = this.translate.instant('forms.labels.landDetails');
    await this.modals.open(LandDetailsComponent, name, {
      componentProps: { landDetails },
      cssClass: 'land-details',
      ...swipeToClose,
    });
  }
}
