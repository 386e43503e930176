import { Component, computed, inject, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Routes } from '@angular/router';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { ChoiceListService, optionSet } from '../../../forms/choice-lists.service';
import { chosen, Definition, picker } from '../../../forms/definition';
import { FormFieldsModule } from '../../../forms/form-fields.module';
import { FormTitleComponent } from '../../../shell/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../../shell/chrome/header-with-backarrow.component';
import { DataPage } from '../../../shell/data-page';
import { SkeletonLoaderComponent } from '../../../shell/skeleton-loader.component';
import { FastingBreakingTentPage } from '../fasting-breaking-tent/fasting-breaking-tent.page';
import { MEALS, MealsDistributionPage } from '../meals-distribution/meals-distribution.page';

/** Asks what kind of permit is wanted, and shows its form below. */
@Component({
  selector: 'app-fasting-tent-landing-page',
  imports: [
    FastingBreakingTentPage,
    FormFieldsModule,
    FormTitleComponent,
    HeaderWithBackarrowComponent,
    IonContent,
    IonHeader,
    MealsDistributionPage,
    SkeletonLoaderComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="'forms.headers.applyRequest' | translate" />
    </ion-header>
    <ion-content>
      <app-form-title [formTitle]="'forms.headers.ApplicationForApproval' | translate" />
      @if (types.answer()) {
        <form class="velmo-page" [formGroup]="form">
          <app-form [form]="form" [fields]="fields()" [model]="model()" />
        </form>
        @if (requestType(); as type) {
          @if (asksForMeals()) {
            <app-meals-distribution [requestTypes]="type" />
          } @else {
            <app-fasting-breaking-tent [requestTypes]="type" />
          }
        }
      } @else {
        <app-skeleton-loader type="form-with-banner" />
      }
    </ion-content>
  `,
})
export class FastingTentLandingPagePage extends DataPage {
  private readonly choiceLists = inject(ChoiceListService);

  protected readonly types = this.loads(() =>
    this.choiceLists.load({ requestType: optionSet('Request Types') }, 'qz_requestforissuingtentpermit'),
  );
  protected readonly form = new FormGroup({});
  protected readonly model = signal({});
  protected readonly requestType = signal<string | number | undefined>(undefined);
  protected readonly asksForMeals = computed(() => chosen(this.requestType(), MEALS));
  protected readonly fields = computed<Definition>(() => [
    picker('requestType', 'forms.labels.requestType', {
      options: this.types.answer()?.['requestType'] ?? [],
      onChange: ({ value }) => this.requestType.set(value as string | number),
    }),
  ]);

  protected load() {
    this.types.ask();
  }

  override ionViewWillLeave() {
    super.ionViewWillLeave();
    this.model.set({});
    this.requestType.set(undefined);
  }
}

export const FastingTentLandingPagePageModule: Routes = [{ path: '', component: FastingTentLandingPagePage }];
