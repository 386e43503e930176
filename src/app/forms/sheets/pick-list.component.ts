import { Component, computed, effect, ElementRef, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { OptionItem } from '../../api/shared';
import { holdsWords, wordsOf } from '../../common/entries';
import { Announcer } from '../../common/page/announcer';
import { SearchBoxComponent } from '../../common/page/search-box.component';
import { KeyboardService, writes } from '../../device/keyboard.service';
import { called, TYPING } from './typing';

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
        <!-- from the title on, Tab leads to the choices -->
        @if (clear()) {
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
            (entered)="lead(query()) || lead('') || keyboard.hide()"
          />
        }
        <div [attr.role]="multiple() ? 'group' : 'radiogroup'" [attr.aria-label]="title()">
          @for (option of found(); track option.value) {
            <label class="velmo-choice">
              <span>{{ option.label }}</span>
              <input
                name="choice"
                [value]="option.value"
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
  styles: '.clear { order: 1; }',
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
  /** Somebody has searched, and has ticked nothing since. */
  private readonly isSought = linkedSignal(() => !!this.query());
  /** What is typed where there is no search. */
  private typed = { text: '', at: -Infinity };

  protected readonly found = computed(() => {
    const words = wordsOf(this.query());
    return this.options().filter(({ label }) => label && holdsWords(label, words));
  });

  constructor() {
    const announcer = inject(Announcer);
    effect(() => this.query() && announcer.tell(this.found()));
  }

  /** A click beside the list is its end, as with those of a browser: what is ticked counts. */
  ionViewDidEnter() {
    if (!this.multiple()) return;
    const end = (event: Event) => {
      this.addSought();
      // the kit closes a list in which nothing has changed
      if (this.selection() === this.chosen()) return;
      event.stopImmediatePropagation();
      this.modals.dismiss(this.selection());
    };
    this.page.closest('ion-modal')?.addEventListener('ionBackdropTap', end, { capture: true });
  }

  /** Whoever types has begun to search. Where there is no search, he means the choice that begins so. */
  protected type(event: KeyboardEvent) {
    if (!writes(event)) return;
    const target = event.target as HTMLElement;
    const search = this.page.querySelector<HTMLInputElement>('[type=search]');
    if (!search && this.follow(event)) return event.preventDefault();
    const isTick = event.key === ' ' && target !== search;
    if (!isTick) search?.focus();
    // the browser ticks and writes, but not what was typed before the list was open
    if (event.isTrusted) return;
    if (isTick) return target.click();
    if (!search) return;
    search.value += event.key;
    search.dispatchEvent(new Event('input'));
  }

  /** A blank that stands in no name ticks the choice. */
  private follow({ key, timeStamp }: KeyboardEvent): boolean {
    const text = (timeStamp - this.typed.at < TYPING ? this.typed.text : '') + key;
    const isLed = this.lead(text);
    if (isLed || key !== ' ') this.typed = { text, at: timeStamp };
    return isLed;
  }

  /** The first Escape empties the search, and only the next one closes the list. */
  protected empty(event: Event) {
    if (!this.query()) return;
    event.preventDefault();
    event.stopPropagation();
    this.query.set('');
  }

  /** Leads to the choice that is called so, else to the first one that begins so. */
  protected lead(text: string): boolean {
    const meant = called(
      text,
      this.found().filter((option) => !this.isExcluded(option)),
    );
    // the search may not be drawn yet
    const rows = this.page.querySelectorAll<HTMLInputElement>('.velmo-choice > input');
    [...rows].find(({ value }) => meant && same(value, meant.value))?.focus();
    return !!meant;
  }

  protected isChosen(option: OptionItem) {
    return this.selection().some(({ value }) => same(value, option.value));
  }

  protected isExcluded(option: OptionItem) {
    return !same(option.value, this.exclusive()) && this.selection().some(({ value }) => same(value, this.exclusive()));
  }

  protected confirm() {
    this.addSought();
    this.modals.dismiss(this.selection());
  }

  /** The only choice on show is meant, among several the one that he has just looked for. */
  private addSought() {
    const [only, other] = this.found();
    const isMeant = only && !other && (!this.multiple() || this.isSought());
    if (isMeant && !this.isChosen(only) && !this.isExcluded(only)) this.toggle(only);
  }

  /** Enter takes a single choice; one of several it ticks, and the next time takes them all. */
  protected take(option: OptionItem) {
    if (!this.multiple()) this.modals.dismiss([option]);
    else if (this.isChosen(option)) this.modals.dismiss(this.selection());
    else this.toggle(option);
  }

  protected toggle(option: OptionItem) {
    this.isSought.set(false);
    this.typed.at = -Infinity;
    if (!this.multiple()) this.selection.set([option]);
    else if (this.isChosen(option))
      this.selection.update((all) => all.filter(({ value }) => !same(value, option.value)));
    else if (same(option.value, this.exclusive())) this.selection.set([option]);
    else this.selection.update((all) => [...all, option]);
  }
}

const same = (one: unknown, other: unknown) => String(one) === String(other);
