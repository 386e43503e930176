/*
 * Shows the facts of a record in a card whose whole area acts as one toggle button. The card keeps
 * no selection of its own: a click only emits `toggled`, and the look changes once the parent
 * passes a new `selected`.
 */
import { Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { dispatchInputEvent } from '../../common/navigation/drafts';
import { Facts, FactsComponent } from '../../common/page/facts.component';

/**
 * Shared by all cards of the app and never reset, so each card gets its own id: `card-0`, then
 * `card-1`.
 */
let cardCount = 0;

/**
 * Card that the user can select and deselect. Other buttons in the card need a higher z-index, because a button covers
 * the whole card.
 */
@Component({
  selector: 'app-choice-card',
  imports: [FactsComponent, IonIcon],
  host: { class: 'velmo-card velmo-card-row', '[class.chosen]': 'selected()' },
  template: `
    <button
      type="button"
      [disabled]="disabled()"
      [attr.aria-labelledby]="id"
      [attr.aria-pressed]="selected()"
      (click)="toggleSelection($event)"
    >
      <!-- Uses two elements, because ion-icon can keep the previous image if only its name changes. -->
      @if (selected()) {
        <ion-icon name="checkmark-circle" aria-hidden="true" />
      } @else {
        <ion-icon name="ellipse-outline" aria-hidden="true" />
      }
    </button>
    <div class="velmo-grow">
      <app-facts [id]="id" [record]="record()" [facts]="facts()" />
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
export class SelectableCardComponent<T> {
  readonly record = input.required<T>();
  readonly facts = input.required<Facts<T>>();
  readonly selected = input.required<boolean>();
  readonly disabled = input(false);
  readonly toggled = output();

  /**
   * Links the button to the facts, which serve as its accessible name, because the button itself
   * contains only a hidden icon.
   */
  protected readonly id = `card-${cardCount++}`;

  protected toggleSelection({ target }: Event) {
    // Outputs call their listeners synchronously, so the parent has been told of the click before
    // the input event follows.
    this.toggled.emit();
    dispatchInputEvent(target as Element);
  }
}
