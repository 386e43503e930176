/*
 * Shows the facts of a record beside a button whose transparent overlay stretches over the whole
 * positioned host, so that one native button takes the taps and the keyboard. The card keeps no
 * selection itself: a tap goes out through an output, and the parent answers by changing an input.
 */
import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { tellEntry } from '../../common/navigation/begun-forms';
import { Facts, FactsComponent } from '../../common/page/facts.component';

/**
 * Shared by all cards and never reset, so ids stay distinct across lists: card-0, card-1 and so
 * on.
 */
let cards = 0;

/**
 * One of several records below a form; a tap anywhere on it chooses it. What it tells names it, too: no two sound alike.
 * What else can be tapped inside lies above.
 */
@Component({
  selector: 'app-choice-card',
  imports: [FactsComponent, IonIcon],
  host: { class: 'velmo-card velmo-card-row', '[class.chosen]': 'chosen()' },
  template: `
    <button
      type="button"
      [disabled]="locked()"
      [attr.aria-labelledby]="id"
      [attr.aria-pressed]="chosen()"
      (click)="enter($event)"
    >
      <!-- an icon that gets another name may keep the old picture -->
      @if (chosen()) {
        <ion-icon name="checkmark-circle" aria-hidden="true" />
      } @else {
        <ion-icon name="ellipse-outline" aria-hidden="true" />
      }
    </button>
    <div class="velmo-grow">
      <app-facts [id]="id" [of]="of()" [facts]="facts()" />
      <ng-content />
    </div>
  `,
  styles: `
    :host {
      position: relative;
    }
    :host(.chosen) {
      border-color: var(--velmo-link);
      background: var(--velmo-tint);
    }
    button {
      padding: 0;
      border: 0;
      background: none;
      color: var(--velmo-link);
      font-size: 28px;
    }
    button::after {
      position: absolute;
      inset: 0;
      background: inherit;
      content: '';
    }
  `,
})
export class ChoiceCardComponent<T> {
  readonly of = input.required<T>();
  readonly facts = input.required<Facts<T>>();
  readonly chosen = input.required<boolean>();
  readonly locked = input(false);
  /**
   * Carries no record and also fires on a card that is already chosen; the parent decides whether
   * that deselects it.
   */
  readonly choose = output();

  protected readonly id = `card-${cards++}`;

  protected enter({ target }: Event) {
    // Handlers of the parent run synchronously here, so its choice is made before the entry is
    // told.
    this.choose.emit();
    tellEntry(target as Element);
  }
}
