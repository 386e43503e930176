import { Component, inject, input } from '@angular/core';
import { IonButton, IonIcon, ModalController } from '@ionic/angular';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { checkmarkCircle, ellipseOutline } from 'ionicons/icons';
import { Facts, FactsComponent } from '../../../shell/facts.component';
import { PagerComponent } from '../../../shell/pager.component';
import { LandDetailsComponent } from './land-details.component';
import { Plot, PlotCatalogue } from './plot-catalogue';

/** The plots on offer. A tap on one chooses it; its details open on a page of their own. */
@Component({
  selector: 'app-plot-list',
  imports: [FactsComponent, IonButton, IonIcon, PagerComponent, TranslatePipe],
  template: `
    @let catalogue = this.catalogue();
    @if (!catalogue.locked()) {
      <p class="hint">{{ 'forms.labels.hintToSelectLand' | translate }}</p>
    }
    @for (plot of catalogue.plots(); track plot.id) {
      @let isChosen = plot.id === catalogue.chosen();
      <div class="velmo-card velmo-card-row" [class.chosen]="isChosen">
        <button
          type="button"
          [disabled]="catalogue.locked()"
          [attr.aria-label]="('forms.labels.landNo' | translate) + ' ' + plot.landNumber"
          [attr.aria-pressed]="isChosen"
          (click)="catalogue.toggle(plot)"
        >
          <ion-icon [name]="isChosen ? 'checkmark-circle' : 'ellipse-outline'" aria-hidden="true" />
        </button>
        <div class="velmo-grow">
          <app-facts [of]="plot" [facts]="facts" />
          <ion-button fill="clear" (click)="showDetails(plot)">{{ 'forms.labels.showDetails' | translate }}</ion-button>
        </div>
      </div>
    } @empty {
      @if (catalogue.plots()) {
        <p class="velmo-card velmo-empty" role="status">{{ 'not-found.no-items' | translate }}</p>
      }
    }
    @if (!catalogue.locked() && catalogue.plots()) {
      <app-pager
        [pageIndex]="catalogue.pageIndex()"
        [pageSize]="catalogue.pageSize()"
        [totalCount]="catalogue.totalCount()"
        (pageChange)="catalogue.filter($event)"
      />
    }
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: var(--velmo-space-5);
    }
    .velmo-card {
      position: relative;
    }
    .chosen {
      border-color: var(--velmo-link);
      background: var(--velmo-tint);
    }
    button {
      padding: 0;
      border: 0;
      background: none;
      color: var(--velmo-link);
      font-size: 28px;
    }
    /* the whole card can be tapped, but for the details */
    button::after {
      position: absolute;
      inset: 0;
      content: '';
    }
    ion-button {
      --padding-start: 0;
      position: relative;
      z-index: 1;
    }
  `,
})
export class PlotListComponent {
  private readonly modals = inject(ModalController);
  private readonly translate = inject(TranslateService);

  readonly catalogue = input.required<PlotCatalogue>();

  protected readonly facts: Facts<Plot> = (plot) => [
    ['forms.labels.landNo', plot.landNumber],
    ['forms.labels.region', plot.region?.label],
    ['forms.labels.totalArea', plot.totalArea],
    ['forms.labels.totalAreaInSquare', plot.totalAreaInSquare],
    ['forms.labels.longitudeCoordinates', plot.longitudeCoordinates],
    ['forms.labels.displayCoordinates', plot.displayCoordinates],
  ];

  constructor() {
    addIcons({ checkmarkCircle, ellipseOutline });
  }

  protected async showDetails({ id }: Plot) {
    const landDetails = await this.catalogue().read(id);
    if (!landDetails) return;
    const modal = await this.modals.create({
      component: LandDetailsComponent,
      componentProps: { landDetails },
      cssClass: 'land-details',
      canDismiss: true,
      htmlAttributes: { 'aria-label': this.translate.instant('forms.labels.landDetails') },
    });
    await modal.present();
  }
}
