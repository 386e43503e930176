import { Component, inject, input, linkedSignal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { PickerColumnComponent } from './picker-column.component';
import { SheetComponent } from './sheet.component';

/** Sheet modal in which the user selects an option in a picker column. */
@Component({
  selector: 'app-choice-sheet',
  imports: [PickerColumnComponent, SheetComponent, TranslatePipe],
  template: `
    <app-sheet [title]="title()" [clearable]="clearable()" (confirmed)="confirm()">
      @if (options().length) {
        <app-wheel [label]="title()" [options]="options()" [(value)]="value" (keydown.enter)="confirm()" />
      } @else {
        <p class="velmo-empty">{{ 'not-found.no-items' | translate }}</p>
      }
    </app-sheet>
  `,
})
export class OptionSheetComponent {
  readonly title = input('');
  readonly options = input<OptionItem[]>([]);
  readonly selected = input<OptionItem>();
  /** Whether the user can clear the selection. */
  readonly clearable = input(false);

  private readonly modals = inject(ModalController);
  /** The value of the option in the middle of the picker column. */
  protected readonly value = linkedSignal(() => (this.selected() ?? this.options().at(0))?.value);

  protected confirm() {
    this.modals.dismiss(this.options().find(({ value }) => value === this.value()));
  }
}
