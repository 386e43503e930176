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

/** A page of choices with a search. */
@Component({
  selector: 'app-pick-list',
  // the keys are its own also where somebody has tapped nothing
  host: { tabindex: '-1', '(keydown)': 'onKeydown($event)', '(keydown.escape)': 'onEscape($event)' },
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
        <!-- from the title on, Tab leads to the choices -->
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
            (submitted)="focusOption(query()) || focusOption('') || keyboard.hide()"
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
                [disabled]="isExcluded(option)"
                (change)="toggleOption(option)"
                (keydown.enter)="onEnter(option)"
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
        <ion-button expand="block" (click)="confirm()">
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
  /** Whether the list may be left without a choice. */
  readonly clearable = input(false);
  /** The value of the choice that excludes all others. */
  readonly exclusive = input<string>();

  protected readonly modals = inject(ModalController);
  protected readonly keyboard = inject(KeyboardService);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly query = signal('');
  protected readonly selection = linkedSignal(this.selected);
  /** Somebody has searched, and has ticked nothing since. */
  private readonly hasNewSearch = linkedSignal(() => !!this.query());
  /** What is typed where there is no search. */
  private typeAhead = { text: '', at: -Infinity };

  protected readonly filteredOptions = computed(() => {
    const words = getSearchWords(this.query());
    return this.options().filter(({ label }) => label && containsWords(label, words));
  });

  constructor() {
    const liveAnnouncer = inject(LiveAnnouncer);
    effect(() => this.query() && liveAnnouncer.announceResults(this.filteredOptions()));
  }

  /** A click beside the list is its end, as with those of a browser: what is ticked counts. */
  ionViewDidEnter() {
    if (!this.multiple()) return;
    const onBackdropTap = (event: Event) => {
      this.selectOnlyResult();
      // the kit closes a list in which nothing has changed
      if (this.selection() === this.selected()) return;
      event.stopImmediatePropagation();
      this.modals.dismiss(this.selection());
    };
    this.element.closest('ion-modal')?.addEventListener('ionBackdropTap', onBackdropTap, { capture: true });
  }

  /** Whoever types has begun to search. Where there is no search, he means the choice that begins so. */
  protected onKeydown(event: KeyboardEvent) {
    if (!typesCharacter(event)) return;
    const target = event.target as HTMLElement;
    const search = this.element.querySelector<HTMLInputElement>('[type=search]');
    if (!search && this.focusTypedOption(event)) return event.preventDefault();
    const isToggle = event.key === ' ' && target !== search;
    if (!isToggle) search?.focus();
    // the browser ticks and writes, but not what was typed before the list was open
    if (event.isTrusted) return;
    if (isToggle) return target.click();
    if (!search) return;
    search.value += event.key;
    search.dispatchEvent(new Event('input'));
  }

  /** A blank that stands in no name ticks the choice. */
  private focusTypedOption({ key, timeStamp }: KeyboardEvent): boolean {
    const text = (timeStamp - this.typeAhead.at < TYPE_AHEAD_PAUSE ? this.typeAhead.text : '') + key;
    const hasMatch = this.focusOption(text);
    if (hasMatch || key !== ' ') this.typeAhead = { text, at: timeStamp };
    return hasMatch;
  }

  /** The first Escape empties the search, and only the next one closes the list. */
  protected onEscape(event: Event) {
    if (!this.query()) return;
    event.preventDefault();
    event.stopPropagation();
    this.query.set('');
  }

  /** Leads to the choice that is called so, else to the first one that begins so. */
  protected focusOption(text: string): boolean {
    const match = findOption(
      text,
      this.filteredOptions().filter((option) => !this.isExcluded(option)),
    );
    // the search may not be drawn yet
    const rows = this.element.querySelectorAll<HTMLInputElement>('.velmo-choice > input');
    [...rows].find(({ value }) => match && isSameValue(value, match.value))?.focus();
    return !!match;
  }

  protected isSelected(option: OptionItem) {
    return this.selection().some(({ value }) => isSameValue(value, option.value));
  }

  protected isExcluded(option: OptionItem) {
    return (
      !isSameValue(option.value, this.exclusive()) &&
      this.selection().some(({ value }) => isSameValue(value, this.exclusive()))
    );
  }

  protected confirm() {
    this.selectOnlyResult();
    this.modals.dismiss(this.selection());
  }

  /** The only choice on show is meant, among several the one that he has just looked for. */
  private selectOnlyResult() {
    const [only, other] = this.filteredOptions();
    const shouldSelect = only && !other && (!this.multiple() || this.hasNewSearch());
    if (shouldSelect && !this.isSelected(only) && !this.isExcluded(only)) this.toggleOption(only);
  }

  /** Enter takes a single choice; one of several it ticks, and the next time takes them all. */
  protected onEnter(option: OptionItem) {
    if (!this.multiple()) this.modals.dismiss([option]);
    else if (this.isSelected(option)) this.modals.dismiss(this.selection());
    else this.toggleOption(option);
  }

  protected toggleOption(option: OptionItem) {
    this.hasNewSearch.set(false);
    this.typeAhead.at = -Infinity;
    if (!this.multiple()) this.selection.set([option]);
    else if (this.isSelected(option))
      this.selection.update((all) => all.filter(({ value }) => !isSameValue(value, option.value)));
    else if (isSameValue(option.value, this.exclusive())) this.selection.set([option]);
    else this.selection.update((all) => [...all, option]);
  }
}

const isSameValue = (one: unknown, other: unknown) => String(one) === String(other);
