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

/** Whether a key writes something. That for "لا" writes two letters. */
const writes = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  !ctrlKey && !altKey && !metaKey && /^(.|\p{Script=Arabic}+)$/u.test(key);

/** A page of choices with a search. */
@Component({
  selector: 'app-pick-list',
  host: { '(keydown)': 'type($event)' },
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
                (keydown.enter)="isChosen(option) && modals.dismiss(selection())"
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
        <ion-button expand="block" (click)="modals.dismiss(selection())">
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
  /** What was pressed before the list could take it. */
  readonly keys = input<KeyboardEvent[]>([]);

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

  ionViewDidEnter() {
    const typed = this.keys().filter(writes);
    const text = typed.map(({ key }) => key).join('');
    const search = this.page.querySelector<HTMLInputElement>('[type=search]');
    if (!search || !text.trim()) return;
    search.focus();
    // the next letter may come before the app draws
    search.value = text;
    search.dispatchEvent(new Event('input'));
  }

  /** Whoever types has begun to search. */
  protected type(event: KeyboardEvent) {
    if (event.key !== ' ' && writes(event)) this.lead('[type=search]');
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

  protected toggle(option: OptionItem) {
    if (!this.multiple()) this.selection.set([option]);
    else if (this.isChosen(option))
      this.selection.update((all) => all.filter(({ value }) => !same(value, option.value)));
    else if (same(option.value, this.exclusive())) this.selection.set([option]);
    else this.selection.update((all) => [...all, option]);
  }
}

const same = (one: unknown, other: unknown) => String(one) === String(other);
