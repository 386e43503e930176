import { Component, computed, inject, input } from '@angular/core';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { ModelHeaderComponent } from '../../../common/chrome/model-header.component';
import { CommonService } from '../../../common/common.service';
import { Facts, FactsComponent, toNumberText } from '../../../common/page/facts.component';
import { MapComponent } from '../../../device/maps/map.component';
import { toPosition } from '../../../device/position.service';
import type { Plot } from './plot-catalogue';

/** Modal with the details of a plot of land, its design document and a map. */
@Component({
  selector: 'app-land-details',
  imports: [FactsComponent, IonButton, IonContent, IonIcon, MapComponent, ModelHeaderComponent, TranslatePipe],
  template: `
    <app-model-header [title]="'forms.labels.landDetails' | translate" />
    <ion-content>
      <div class="velmo-page">
        <app-facts class="velmo-card" missingText="---" [record]="landDetails()" [facts]="facts" />
        @if (design(); as file) {
          <h2>{{ 'forms.labels.landDesigns' | translate }}</h2>
          <ion-button expand="block" fill="outline" (click)="commonService.downloadFile(file, file.downloadUrl!)">
            <ion-icon slot="start" name="download-outline" aria-hidden="true" />
            {{ 'forms.buttons.download.label' | translate }}
          </ion-button>
        }
        @if (position(); as center) {
          <app-map [center]="center" [markerName]="landDetails().region?.label" />
        }
      </div>
    </ion-content>
  `,
  styles: `
    .velmo-page {
      display: grid;
      gap: var(--velmo-space-4);
    }
  `,
})
export class LandDetailsComponent {
  protected readonly commonService = inject(CommonService);

  readonly landDetails = input.required<Plot>();

  protected readonly design = computed(() => this.landDetails().documents?.['landdesign']?.[0]);
  protected readonly position = computed(() => {
    const { displayCoordinates, longitudeCoordinates } = this.landDetails();
    return toPosition(displayCoordinates, longitudeCoordinates);
  });
  protected readonly facts: Facts<Plot> = (plot) => [
    ['forms.labels.mosqueType', plot.mosqueType?.label],
    ['forms.labels.region', plot.region?.label],
    ['forms.labels.floorsNumber', toNumberText(plot.theNumberOfFloors)],
    ['forms.labels.expectedCost', plot.estimatedCost?.label],
    ['forms.labels.landNo', plot.landNumber],
    ['forms.labels.totalAreaInSquare', toNumberText(plot.totalAreaInSquare)],
    ['forms.labels.totalArea', toNumberText(plot.totalArea)],
    ['forms.labels.mosqueStorage', toNumberText(plot.mosqueCapacity)],
  ];
}
