import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  Signal,
  viewChild,
} from '@angular/core';
import { FormGroup } from '@angular/forms';
import { IonAccordion } from '@ionic/angular/ion-accordion';
import { IonAccordionGroup } from '@ionic/angular/ion-accordion-group';
import { IonButton } from '@ionic/angular/ion-button';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { DataLoader } from '../common/page/data-page';
import { LoadedDirective, LoadState } from '../common/page/loaded.directive';
import { DataField, FormDefinition, getDataFields, Model } from './form-definition';
import { FieldValueFormatter } from './field-value-formatter.service';
import { FormFieldsModule } from './form-fields.module';

/** A filter form, and the list of results that it filters. */
export interface Filter {
  readonly form: Signal<FormGroup>;
  readonly fields: Signal<FormDefinition>;
  readonly model: Signal<Model>;
  /**
   * Loader for the options of the select fields, if they come from the back office. The form appears when it is done,
   * also after an error, because the user can still fill in the text fields.
   */
  readonly options?: LoadState<unknown> & Pick<DataLoader<unknown>, 'isPending'>;
  /** The filter values of the visible results. The form can already contain other values. */
  readonly appliedFilter: Signal<Model | undefined>;
}

/** Collapsible filter form with a search button. A summary below it lists the filter values of the visible results. */
@Component({
  selector: 'app-filter',
  imports: [
    FormFieldsModule,
    IonAccordion,
    IonAccordionGroup,
    IonButton,
    IonItem,
    IonLabel,
    LoadedDirective,
    TranslatePipe,
  ],
  template: `
    @let filter = filterState();
    <ion-accordion-group [value]="expanded() ? 'filter' : undefined">
      <ion-accordion value="filter">
        <ion-item slot="header">
          <ion-label>{{ 'forms.labels.filter' | translate }}</ion-label>
        </ion-item>
        <form slot="content" [formGroup]="filter.form()" (ngSubmit)="startSearch()">
          <!-- The placeholder or the error message. -->
          <ng-container *appLoaded="filter.options" />
          @if (!filter.options?.isPending()) {
            <app-form [form]="filter.form()" [fields]="filter.fields()" [model]="filter.model()" />
          }
          <div class="buttons">
            <ion-button type="submit">{{ searchLabel() | translate }}</ion-button>
            <ng-content />
            <ion-button fill="clear" (click)="cleared.emit(); scrollToResults()">{{
              resetLabel() | translate
            }}</ion-button>
          </div>
        </form>
      </ion-accordion>
    </ion-accordion-group>
    <p #summary class="velmo-muted" aria-live="polite" tabindex="-1">
      @for (criterion of criteria(); track criterion) {
        {{ $first ? '' : '·' }} <bdi>{{ criterion }}</bdi>
      }
    </p>
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      margin: 0;
      padding: var(--velmo-space-2) var(--velmo-space-4);
      /* The direction of the page, because the browser finds no letters outside of the isolated texts. */
      unicode-bidi: normal;
    }
    form {
      padding: var(--velmo-space-3) var(--velmo-space-4);
    }
    .buttons {
      display: grid;
      gap: var(--velmo-space-2);
    }
  `,
})
export class FilterComponent {
  readonly filterState = input.required<Filter>();
  readonly expanded = input(false);
  readonly searchLabel = input('forms.buttons.search.label');
  readonly resetLabel = input('forms.buttons.reset.label');
  readonly searched = output();
  readonly cleared = output();

  private readonly injector = inject(Injector);
  private readonly formatter = inject(FieldValueFormatter);
  private readonly translate = inject(TranslateService);
  private readonly summary = viewChild.required<ElementRef<HTMLElement>>('summary');
  /** Describes the filter of the visible results: one text for each field with a value. */
  readonly criteria = computed(() => {
    const fields = getDataFields(this.filterState().fields());
    return fields.map((field) => this.describeFilter(field)).filter(Boolean);
  });

  private describeFilter(field: DataField): string {
    const value = this.formatter.format(field, this.filterState().appliedFilter()?.[field.key]);
    const labelKey: string | undefined = field.props['summaryLabel'];
    return value && labelKey ? `${this.translate.instant(labelKey)}: ${value}` : value;
  }

  /** Starts the search, unless a field has a validation error. */
  protected startSearch() {
    if (this.filterState().form().invalid) return;
    this.searched.emit();
    this.scrollToResults();
  }

  scrollToResults() {
    const scroll = () => this.summary().nativeElement.scrollIntoView({ block: 'start' });
    afterNextRender(scroll, { injector: this.injector });
  }

  focusResults() {
    this.summary().nativeElement.focus({ preventScroll: true });
    this.scrollToResults();
  }
}
