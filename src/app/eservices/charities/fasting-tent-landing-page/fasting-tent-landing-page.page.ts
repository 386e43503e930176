import { Component, computed, inject, signal, viewChildren, WritableSignal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Routes } from '@angular/router';
import { IonContent, IonHeader } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { tap } from 'rxjs';
import { FormTitleComponent } from '../../../common/chrome/form-title.component';
import { HeaderWithBackarrowComponent } from '../../../common/chrome/header-with-backarrow.component';
import { trackForm } from '../../../common/navigation/drafts';
import { DataPage } from '../../../common/page/data-page';
import { LoadedDirective } from '../../../common/page/loaded.directive';
import { hasValue, OptionListService, optionSet } from '../../../forms/option-lists.service';
import { FormDefinition, isOptionSelected, picker } from '../../../forms/form-definition';
import { FormFieldsModule } from '../../../forms/form-fields.module';
import { FastingBreakingTentPage } from '../fasting-breaking-tent/fasting-breaking-tent.page';
import { MEALS_DISTRIBUTION, MealsDistributionPage } from '../meals-distribution/meals-distribution.page';
import type { MealsPermitPage, PermitTypeCode } from '../meals-permit/meals-permit-page';

const ENTITY = 'qz_requestforissuingtentpermit';
const OPTION_SOURCES = { requestType: optionSet('Request Types') };

/**
 * Page where the user selects the type of permit (a tent or meals distribution) and fills in the form for this type.
 */
@Component({
  selector: 'app-fasting-tent-landing-page',
  imports: [
    FastingBreakingTentPage,
    FormFieldsModule,
    FormTitleComponent,
    HeaderWithBackarrowComponent,
    IonContent,
    IonHeader,
    LoadedDirective,
    MealsDistributionPage,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <app-header-with-backarrow [title]="'forms.headers.applyRequest' | translate" />
    </ion-header>
    <ion-content>
      <app-form-title [formTitle]="'forms.headers.ApplicationForApproval' | translate" />
      <ng-container *appLoaded="typesLoader; skeleton: 'form-with-banner'">
        <!-- A selected type alone is no unsaved input. -->
        <form class="velmo-page" [formGroup]="form" (input)="$event.stopPropagation()">
          <app-form [form]="form" [fields]="fields" [model]="model()" />
        </form>
        <!-- Both forms are rendered from the start, so that the Tab key moves the focus from the selected type into
             its form. All types of tents share one form. -->
        <div [hidden]="visibleForm() !== 'tent'">
          <app-fasting-breaking-tent #permit [requestTypes]="requestType()" />
        </div>
        <div [hidden]="visibleForm() !== 'meals'">
          <app-meals-distribution #permit [requestTypes]="requestType()" />
        </div>
      </ng-container>
    </ion-content>
  `,
})
export class FastingTentLandingPagePage extends DataPage {
  private readonly optionListService = inject(OptionListService);
  private readonly permitPages = viewChildren<MealsPermitPage>('permit');

  /** The draft of this page only contains the selected type. The forms of the permit types have drafts of their own. */
  private readonly trackedForm = trackForm(() => this.requestType());
  protected readonly requestType: WritableSignal<PermitTypeCode> = signal(this.trackedForm.takeDraft() ?? null);
  protected readonly visibleForm = computed(() => {
    if (!hasValue(this.requestType())) return undefined;
    return isOptionSelected(this.requestType(), MEALS_DISTRIBUTION) ? 'meals' : 'tent';
  });
  protected readonly form = new FormGroup({});
  protected readonly model = signal({ requestType: this.requestType() });
  protected readonly fields: FormDefinition = [
    picker('requestType', 'forms.labels.requestType', {
      onChange: ({ value }) => this.requestType.set(value as PermitTypeCode),
    }),
  ];
  protected readonly typesLoader = this.createLoader(() =>
    this.optionListService
      .loadOptions(OPTION_SOURCES, ENTITY)
      .pipe(tap((lists) => this.optionListService.setOptionsOfFields(this.fields, lists))),
  );

  protected loadPageData() {
    this.typesLoader.load();
  }

  override ionViewWillEnter() {
    for (const permit of this.permitPages()) permit.ionViewWillEnter();
    super.ionViewWillEnter();
  }

  override ionViewWillLeave() {
    for (const permit of this.permitPages()) permit.ionViewWillLeave();
    super.ionViewWillLeave();
  }
}

export const FastingTentLandingPagePageModule: Routes = [{ path: '', component: FastingTentLandingPagePage }];
