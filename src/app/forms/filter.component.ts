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
import { TranslatePipe } from '@ngx-translate/core';
import { FormDefinition, getDataFields, Model } from './form-definition';
import { FieldValueFormatter } from './field-value-formatter.service';
import { FormFieldsModule } from './form-fields.module';

export interface Filter {
  readonly form: Signal<FormGroup>;
  readonly fields: Signal<FormDefinition>;
  readonly model: Signal<Model>;
  /** What is filtered. What is shown was asked for with `filter`; the fields may have changed since. */
  readonly rows: {
    readonly valueArgs: Signal<[unknown, filter?: Model] | undefined>;
    showErrorOnFailure(): void;
  };
}

/** Whether a filter lacks something, or holds a day that is none. Whatever else is wrong is searched for all the same. */
export const preventsSearch = ({ controls }: FormGroup) =>
  Object.values(controls).some((control) => control.hasError('rejectedInput') || control.hasError('required'));

/**
 * A filter that folds away. What was asked for to find what is shown stands between the two, also when a newer question
 * has failed. Further buttons of the page stand below the search button.
 */
@Component({
  selector: 'app-filter',
  imports: [FormFieldsModule, IonAccordion, IonAccordionGroup, IonButton, IonItem, IonLabel, TranslatePipe],
  template: `
    @let filter = filterState();
    <ion-accordion-group [value]="expanded() ? 'filter' : undefined">
      <ion-accordion value="filter">
        <ion-item slot="header">
          <ion-label>{{ 'forms.labels.filter' | translate }}</ion-label>
        </ion-item>
        <form slot="content" [formGroup]="filter.form()" (ngSubmit)="search()">
          <app-form [form]="filter.form()" [fields]="filter.fields()" [model]="filter.model()" />
          <div class="buttons">
            <ion-button type="submit">{{ searchLabel() | translate }}</ion-button>
            <ng-content />
            <ion-button fill="clear" (click)="cleared.emit(); showResults()">{{ resetLabel() | translate }}</ion-button>
          </div>
        </form>
      </ion-accordion>
    </ion-accordion-group>
    <p #end class="velmo-muted" aria-live="polite">
      @for (words of criteria(); track $index) {
        {{ $first ? '' : '·' }} <bdi>{{ words }}</bdi>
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
  private readonly summary = viewChild.required<ElementRef<HTMLElement>>('end');
  /** What was asked for, field by field. */
  readonly criteria = computed(() => {
    const { rows, fields, model } = this.filterState();
    const appliedValues = rows.valueArgs()?.[1] ?? {};
    // in another language the choices get their new names along with the model
    model();
    return getDataFields(fields())
      .map((field) => {
        const text = this.formatter.format(field, appliedValues[field.key]);
        return text && field.props?.['showLabelInSummary'] ? `${field.props.label}: ${text}` : text;
      })
      .filter(Boolean);
  });

  /** Nothing is asked while a day is missing or wrong: its field says so. */
  protected search() {
    if (preventsSearch(this.filterState().form())) return;
    this.searched.emit();
    this.showResults();
  }

  protected showResults() {
    this.filterState().rows.showErrorOnFailure();
    this.scrollToResults();
  }

  scrollToResults() {
    const scroll = () => this.summary().nativeElement.scrollIntoView({ block: 'start' });
    afterNextRender(scroll, { injector: this.injector });
  }
}
