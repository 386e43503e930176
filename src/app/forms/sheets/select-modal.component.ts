import { Component, computed, effect, ElementRef, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { containsWords, getSearchWords } from '../../common/input-normalization';
import { LiveAnnouncer } from '../../common/page/live-announcer';
import { SearchBoxComponent } from '../../common/page/search-box.component';
import { KeyboardService, typesCharacter } from '../../device/keyboard.service';
import { findOption, TYPE_AHEAD_PAUSE } from './type-ahead';

/** Modal in which the user selects one option or several from a list, with an optional search. */
@Component({
  selector: 'app-pick-list',
  // The tabindex lets the modal receive key events even if no element in it has the focus.
  host: { tabindex: '-1', '(keydown)': 'onKeydown($event)', '(keydown.escape)': 'clearSearchOnEscape($event)' },
  imports: [IonButton, IonContent, IonFooter, IonHeader, IonIcon, SearchBoxComponent, TranslatePipe],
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
            (submitted)="focusSearchResult()"
          />
        }
        <div [attr.role]="multiple() ? 'group' : 'radiogroup'" [attr.aria-label]="title()">
          @for (option of filteredOptions(); track option.value) {
            <label class="velmo-choice">
              <span>{{ option.label }}</span>
              <input
                name="choice"
                [value]="option.value"
                [type]="multiple() ? 'checkbox' : 'radio'"
                [checked]="isSelected(option)"
                [disabled]="isDisabledBySelectedOption(option)"
                (change)="toggleOption(option)"
                (keydown.enter)="selectOptionWithEnterKey(option)"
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
  /** Value of the option that deselects and disables all other options. */
  readonly exclusive = input<string>();

  protected readonly modals = inject(ModalController);
  private readonly keyboard = inject(KeyboardService);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly query = signal('');
  private readonly selection = linkedSignal(this.selected);
  /** Whether the user has searched for an option, but has not selected one since then. */
  private readonly hasNewSearch = linkedSignal(() => !!this.query());
  /** The text that the user types to find an option in a list without a search, and the event time of the last key. */
  private typeAhead = { text: '', lastKeyTime: -Infinity };

  protected readonly filteredOptions = computed(() => {
    const words = getSearchWords(this.query());
    return this.options().filter(({ label }) => label && containsWords(label, words));
  });

  constructor() {
    const liveAnnouncer = inject(LiveAnnouncer);
    effect(() => {
      if (this.query()) liveAnnouncer.announceResultCount(this.filteredOptions());
    });
  }

  /** If the user can select several options, a tap beside the modal confirms the selection. */
  ionViewDidEnter() {
    if (!this.multiple()) return;
    const onBackdropTap = (event: Event) => this.confirmSelectionOnBackdropTap(event);
    this.element.closest('ion-modal')?.addEventListener('ionBackdropTap', onBackdropTap, { capture: true });
  }

  private confirmSelectionOnBackdropTap(event: Event) {
    this.selectSingleSearchResult();
    const hasChanged = this.selection() !== this.selected();
    // If the selection has not changed, Ionic handles the tap and closes the modal as cancelled.
    if (!hasChanged) return;
    event.stopImmediatePropagation();
    this.modals.dismiss(this.selection());
  }

  /**
   * Focuses the option that matches the search text, or the first result. Without results, hides the on-screen
   * keyboard.
   */
  protected focusSearchResult() {
    const hasFocusedOption = this.focusMatchingOption(this.query()) || this.focusMatchingOption('');
    if (!hasFocusedOption) this.keyboard.hideOnScreenKeyboard();
  }

  /** Moves typed text into the search input. In a list without a search, focuses the option that starts with the text. */
  protected onKeydown(event: KeyboardEvent) {
    if (!typesCharacter(event)) return;
    const searchInput = this.element.querySelector<HTMLInputElement>('[type=search]');
    const hasFocusedOption = !searchInput && this.focusTypedOption(event);
    if (hasFocusedOption) {
      event.preventDefault();
      return;
    }
    // On an option, the space key selects the option instead of typing a character.
    const selectsOption = event.key === ' ' && event.target !== searchInput;
    if (!selectsOption) searchInput?.focus();
    // Browsers ignore the key events that queueKeys() dispatches, so this code selects the option or types the
    // character.
    const isReplayed = !event.isTrusted;
    if (isReplayed && selectsOption) (event.target as HTMLElement).click();
    else if (isReplayed && searchInput) typeInto(searchInput, event.key);
  }

  /** Adds a key to the typed text and focuses the option that starts with this text. Returns whether there is one. */
  private focusTypedOption({ key, timeStamp }: KeyboardEvent): boolean {
    const continuesText = timeStamp - this.typeAhead.lastKeyTime < TYPE_AHEAD_PAUSE;
    const text = continuesText ? this.typeAhead.text + key : key;
    const hasMatch = this.focusMatchingOption(text);
    // A space that matches no option name selects the focused option.
    const selectsOption = key === ' ' && !hasMatch;
    if (!selectsOption) this.typeAhead = { text, lastKeyTime: timeStamp };
    return hasMatch;
  }

  /** Clears the search on the first Escape. Only the next Escape closes the modal. */
  protected clearSearchOnEscape(event: Event) {
    if (!this.query()) return;
    event.preventDefault();
    event.stopPropagation();
    this.query.set('');
  }

  /** Focuses the option with this name, or the first option that starts with the text. Returns whether there is one. */
  private focusMatchingOption(searchText: string): boolean {
    const selectableOptions = this.filteredOptions().filter((option) => !this.isDisabledBySelectedOption(option));
    const match = findOption(searchText, selectableOptions);
    if (!match) return false;
    const inputs = [...this.element.querySelectorAll<HTMLInputElement>('.velmo-choice > input')];
    // The input is missing if the search results are not rendered yet.
    inputs.find(({ value }) => isSameValue(value, match.value))?.focus();
    return true;
  }

  protected isSelected(option: OptionItem) {
    return this.selection().some(({ value }) => isSameValue(value, option.value));
  }

  /** Whether an option is disabled because the user has selected an option that excludes all others. */
  protected isDisabledBySelectedOption(option: OptionItem) {
    const isExclusiveSelected = this.selection().some((selected) => this.deselectsOtherOptions(selected));
    return isExclusiveSelected && !this.deselectsOtherOptions(option);
  }

  private deselectsOtherOptions({ value }: OptionItem) {
    return isSameValue(value, this.exclusive());
  }

  protected confirmSelection() {
    this.selectSingleSearchResult();
    this.modals.dismiss(this.selection());
  }

  /** Selects the only visible option. If the user can select several options, this happens only after a new search. */
  private selectSingleSearchResult() {
    const [firstOption, ...otherOptions] = this.filteredOptions();
    const isSingleResult = !!firstOption && !otherOptions.length;
    const canSelectResult = !this.multiple() || this.hasNewSearch();
    if (!isSingleResult || !canSelectResult) return;
    const isSelectable = !this.isSelected(firstOption) && !this.isDisabledBySelectedOption(firstOption);
    if (isSelectable) this.toggleOption(firstOption);
  }

  /** Selects the focused option and closes the modal. If several options are allowed, only a second Enter closes it. */
  protected selectOptionWithEnterKey(option: OptionItem) {
    if (!this.multiple()) this.modals.dismiss([option]);
    else if (this.isSelected(option)) this.modals.dismiss(this.selection());
    else this.toggleOption(option);
  }

  protected toggleOption(option: OptionItem) {
    this.hasNewSearch.set(false);
    this.typeAhead.lastKeyTime = -Infinity;
    this.selection.set(this.getSelectionAfterToggle(option));
  }

  private getSelectionAfterToggle(option: OptionItem): OptionItem[] {
    const selection = this.selection();
    if (!this.multiple()) return [option];
    if (this.isSelected(option)) return selection.filter(({ value }) => !isSameValue(value, option.value));
    if (this.deselectsOtherOptions(option)) return [option];
    return [...selection, option];
  }
}

function typeInto(input: HTMLInputElement, character: string) {
  input.value += character;
  input.dispatchEvent(new Event('input'));
}

const isSameValue = (one: unknown, other: unknown) => String(one) === String(other);
