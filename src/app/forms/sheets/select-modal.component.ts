import {
  afterNextRender,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { fromEvent } from 'rxjs';
import { OptionItem } from '../../api/shared';
import { containsWords, getSearchWords } from '../../common/input-normalization';
import { PlainTextDirective } from '../../common/page/plain-text.directive';
import { LiveAnnouncer } from '../../common/page/live-announcer';
import { SearchBoxComponent } from '../../common/page/search-box.component';

/** Value of the option that deselects and disables all others, such as "Every day". */
const EXCLUSIVE_OPTION_VALUE = '8';

/** Modal in which the user selects one option or several from a list, with an optional search. */
@Component({
  selector: 'app-pick-list',
  imports: [
    IonButton,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    PlainTextDirective,
    SearchBoxComponent,
    TranslatePipe,
  ],
  template: `
    <ion-header>
      <div class="velmo-bar">
        <ion-button
          fill="clear"
          [attr.aria-label]="'forms.buttons.cancel.label' | translate"
          (click)="modals.dismiss()"
        >
          <ion-icon slot="icon-only" name="close-outline" aria-hidden="true" />
        </ion-button>
        <!-- The buttons come before the title, so that Tab moves from the title to the options. -->
        @if (clearable()) {
          <ion-button class="clear" fill="clear" (click)="modals.dismiss([])">
            {{ 'forms.buttons.clear.label' | translate }}
          </ion-button>
        }
        <h1 class="velmo-bar-title">{{ title() }}</h1>
      </div>
    </ion-header>
    <ion-content>
      <div class="velmo-page">
        @if (search()) {
          <app-search-box
            [label]="'forms.buttons.search.label' | translate"
            [(query)]="query"
            (submitted)="focusFirstOption()"
          />
        }
        <div [attr.role]="multiple() ? 'group' : 'radiogroup'" [attr.aria-label]="title()">
          @for (option of filteredOptions(); track option.value) {
            <label class="velmo-choice">
              <span>
                <bdi [appPlainText]="option.label"></bdi>
              </span>
              <input
                name="choice"
                [type]="multiple() ? 'checkbox' : 'radio'"
                [checked]="isSelected(option)"
                [disabled]="isDisabled(option)"
                (change)="toggleOption(option)"
              />
            </label>
          } @empty {
            <p class="velmo-empty">{{ 'not-found.no-items' | translate }}</p>
          }
        </div>
      </div>
    </ion-content>
    <ion-footer>
      <div class="velmo-action">
        <ion-button expand="block" (click)="confirmSelection()">
          {{ 'forms.buttons.confirm.label' | translate }}
        </ion-button>
      </div>
    </ion-footer>
  `,
  styles: '.clear { order: 1; }',
})
export class SelectModalComponent {
  readonly title = input('');
  readonly options = input<OptionItem[]>([]);
  readonly selected = input<OptionItem[]>([]);
  readonly multiple = input(false);
  readonly search = input(false);
  /** Whether the user can clear the selection. */
  readonly clearable = input(false);
  /** Whether the option with the value "8" deselects and disables all other options. */
  readonly hasExclusiveOption = input(false);

  protected readonly modals = inject(ModalController);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  protected readonly query = signal('');
  private readonly selection = linkedSignal(this.selected);
  /** Whether the user has searched for an option, but has not selected or deselected one since then. */
  private readonly isSearching = linkedSignal(() => !!this.query());

  protected readonly filteredOptions = computed(() => {
    const words = getSearchWords(this.query());
    return this.options().filter(({ label }) => label && containsWords(label, words));
  });

  constructor() {
    const liveAnnouncer = inject(LiveAnnouncer);
    effect(() => {
      if (this.query()) liveAnnouncer.announceResultCount(this.filteredOptions());
    });
    this.keepSelectionOnBackdropClick();
  }

  /**
   * Closes the modal with the selected options when the user clicks beside it, because they take the list for a dropdown.
   * Stops the event in the capture phase, because Ionic would close the modal without a result.
   */
  private keepSelectionOnBackdropClick() {
    fromEvent(document, 'ionBackdropTap', { capture: true })
      .pipe(takeUntilDestroyed())
      .subscribe((event) => {
        event.stopPropagation();
        this.closeWithSelection();
      });
  }

  /** Moves the focus from the search to the first result, which also hides the on-screen keyboard. */
  protected focusFirstOption() {
    const focusOption = () => this.element.querySelector<HTMLElement>('.velmo-choice input')?.focus();
    // The list may not show the results yet, and the first option of the old list would disappear with the focus.
    afterNextRender(focusOption, { injector: this.injector });
  }

  protected isSelected(option: OptionItem) {
    return this.selection().some(({ value }) => String(value) === String(option.value));
  }

  /** Whether the user cannot select an option, because they have selected "Every day". */
  protected isDisabled(option: OptionItem) {
    return !this.isExclusive(option) && this.selection().some((selected) => this.isExclusive(selected));
  }

  private isExclusive({ value }: OptionItem) {
    return this.hasExclusiveOption() && String(value) === EXCLUSIVE_OPTION_VALUE;
  }

  protected toggleOption(option: OptionItem) {
    this.isSearching.set(false);
    this.selection.set(this.getSelectionAfterToggle(option));
  }

  private getSelectionAfterToggle(option: OptionItem): OptionItem[] {
    const selection = this.selection();
    if (!this.multiple()) return [option];
    if (this.isSelected(option)) return selection.filter(({ value }) => String(value) !== String(option.value));
    return this.isExclusive(option) ? [option] : [...selection, option];
  }

  /** Closes the modal with the selected options. If a search has only one result, the user need not select it first. */
  protected confirmSelection() {
    const results = this.filteredOptions();
    const hasOneSearchResult = this.isSearching() && results.length === 1;
    if (hasOneSearchResult) this.selectOption(results[0]);
    this.closeWithSelection();
  }

  /** Closes the modal with the selected options. If the user has not changed the selection, closes it without a result. */
  private closeWithSelection() {
    const hasSelectionChanged = this.selection() !== this.selected();
    this.modals.dismiss(hasSelectionChanged ? this.selection() : undefined);
  }

  private selectOption(option: OptionItem) {
    const canSelect = !this.isSelected(option) && !this.isDisabled(option);
    if (canSelect) this.toggleOption(option);
  }
}
