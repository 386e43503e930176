/*
 * Keeps two versions of the input: the raw text that the field shows, and the cleaned query that
 * the parent reads. Typing updates both, while a query set by the parent or the clear button
 * replaces the raw text, too. The Enter key only emits `submitted`, without a value.
 */
import { Component, ElementRef, input, linkedSignal, model, output, viewChild } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { TranslatePipe } from '@ngx-translate/core';
import { cleanText } from '../input-normalization';

/** Search field that updates its query while the user types. */
@Component({
  selector: 'app-search-box',
  imports: [IonIcon, TranslatePipe],
  template: `
    <div class="velmo-box">
      <ion-icon name="search" aria-hidden="true" />
      <input
        #box
        type="search"
        enterkeyhint="search"
        [placeholder]="label()"
        [attr.aria-label]="label()"
        [value]="text()"
        (input)="onInput(box.value)"
        (keydown.enter)="submitted.emit()"
      />
      @if (query()) {
        <button
          type="button"
          [attr.aria-label]="('forms.buttons.clear.label' | translate) + ' ' + label()"
          (click)="query.set(''); focus()"
        >
          <ion-icon name="close-outline" aria-hidden="true" />
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: var(--velmo-space-4);
    }
    input {
      appearance: none;
    }
    input::-webkit-search-cancel-button {
      display: none;
    }
  `,
})
export class SearchBoxComponent {
  readonly label = input.required<string>();
  readonly query = model('');
  readonly submitted = output();
  /** The text in the search field. Unlike `query`, it may end with a space, because the user may type another word. */
  protected readonly text = linkedSignal(this.query);

  private readonly inputElement = viewChild.required<ElementRef<HTMLInputElement>>('box');

  /**
   * The clear button disappears together with the query, so it moves the focus here. Otherwise,
   * keyboard users would lose their place.
   */
  focus() {
    this.inputElement().nativeElement.focus();
  }

  protected onInput(inputText: string) {
    // Must come before `text.set()`, because a changed query resets the linked `text`. In the
    // reverse order, a space typed after a word would vanish from the field at once.
    this.query.set(cleanText(inputText));
    this.text.set(inputText);
  }
}
