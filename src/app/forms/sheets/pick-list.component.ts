import { Component, computed, effect, ElementRef, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { addIcons } from 'ionicons';
import { closeOutline } from 'ionicons/icons';
import { OptionItem } from '../../api/shared';
import { holdsWords, wordsOf } from '../../common/entries';
import { Announcer } from '../../common/page/announcer';
import { SearchBoxComponent } from '../../common/page/search-box.component';
import { KeyboardService } from '../../device/keyboard.service';
import { writes } from './typing';

/** A page of choices with a search. */
@Component({
  selector: 'app-pick-list',
  // the keys are its own also where somebody has tapped nothing
  host: { tabindex: '-1', '(keydown)': 'type($event)', '(keydown.escape)': 'empty($event)' },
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
        <h1 class="velmo-bar-title">{{ title() }}</h1>
        @if (clear()) {
          <ion-button fill="clear" (click)="modals.dismiss([])">
            {{ 'forms.buttons.clear.label' | translate }}
          </ion-button>
        }
      </div>
    </ion-header>
    <ion-content>
      <div class="velmo-page">
        @if (search()) {
          <app-search-box
            [label]="'forms.buttons.search.label' | translate"
            [(query)]="query"
            (entered)="lead('.velmo-choice :enabled') || keyboard.hide()"
          />
        }
        <div [attr.role]="multiple() ? 'group' : 'radiogroup'" [attr.aria-label]="title()">
          @for (option of found(); track option.value) {
            <label class="velmo-choice">
              <span>{{ option.label }}</span>
              <input
                name="choice"
                [type]="multiple() ? 'checkbox' : 'radio'"
                [checked]="isChosen(option)"
                [disabled]="isExcluded(option)"
                (change)="toggle(option)"
                (keydown.enter)="take(option)"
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
})
export class PickListComponent {
  readonly title = input('');
  readonly options = input<OptionItem[]>([]);
  readonly chosen = input<OptionItem[]>([]);
  readonly multiple = input(false);
  readonly search = input(false);
  /** Whether the list may be left without a choice. */
  readonly clear = input(false);
  /** The value of the choice that excludes all others. */
  readonly exclusive = input<string>();

  protected readonly modals = inject(ModalController);
  protected readonly keyboard = inject(KeyboardService);
  private readonly page: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly query = signal('');
  protected readonly selection = linkedSignal(this.chosen);

  protected readonly found = computed(() => {
    const words = wordsOf(this.query());
    return this.options().filter(({ label }) => label && holdsWords(label, words));
  });

  constructor() {
    addIcons({ closeOutline });
    const announcer = inject(Announcer);
    effect(() => this.query() && announcer.tell(this.found()));
  }

  /** Whoever types has begun to search. */
  protected type(event: KeyboardEvent) {
    const search = this.page.querySelector<HTMLInputElement>('[type=search]');
    // a blank ticks a choice
    if (!search || !writes(event) || (event.key === ' ' && event.target !== search)) return;
    search.focus();
    // the browser writes it, but not what was typed before the list was open
    if (event.isTrusted) return;
    search.value += event.key;
    search.dispatchEvent(new Event('input'));
  }

  /** The first Escape empties the search, and only the next one closes the list. */
  protected empty(event: Event) {
    if (!this.query()) return;
    event.preventDefault();
    event.stopPropagation();
    this.query.set('');
  }

  protected lead(selector: string): boolean {
    const target = this.page.querySelector<HTMLElement>(selector);
    target?.focus();
    return !!target;
  }

  protected isChosen(option: OptionItem) {
    return this.selection().some(({ value }) => same(value, option.value));
  }

  protected isExcluded(option: OptionItem) {
    return !same(option.value, this.exclusive()) && this.selection().some(({ value }) => same(value, this.exclusive()));
  }

  /** Of a single choice the only one on show is meant. */
  protected confirm() {
    const found = this.found();
    this.modals.dismiss(this.multiple() || found.length !== 1 ? this.selection() : found);
  }

  protected take(option: OptionItem) {
    if (!this.multiple()) this.modals.dismiss([option]);
    else if (this.isChosen(option)) this.modals.dismiss(this.selection());
  }

  protected toggle(option: OptionItem) {
    if (!this.multiple()) this.selection.set([option]);
    else if (this.isChosen(option))
      this.selection.update((all) => all.filter(({ value }) => !same(value, option.value)));
    else if (same(option.value, this.exclusive())) this.selection.set([option]);
    else this.selection.update((all) => [...all, option]);
  }
}

const same = (one: unknown, other: unknown) => String(one) === String(other);
