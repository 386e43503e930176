import { KeyValuePipe, NgTemplateOutlet } from '@angular/common';
import { Component, computed, contentChild, input, output, TemplateRef } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { TranslatePipe } from '@ngx-translate/core';
import { directionOf } from '../../common/direction';
import { Model } from '../../forms/definition';
import { titleIn } from '../../forms/fields/caption-field.component';
import { cellText, idOf, nameOf } from './row-list';

const inOrder = () => 0;

/**
 * Rows that belong to a request, each as a card with its captions. A template inside is drawn below each of them. Where
 * rows can be added, the fields for the next one have the title of the list; elsewhere it stands here.
 */
@Component({
  selector: 'app-rows',
  imports: [IonButton, IonIcon, KeyValuePipe, NgTemplateOutlet, TranslatePipe],
  template: `
    @if (!removable() && rows()?.length && caption(); as caption) {
      <h2 class="section-title">{{ titleIn(caption | translate) }}</h2>
    }
    @for (row of rows(); track row) {
      @let name = nameOf(row, cells());
      <div class="velmo-card velmo-card-row">
        <dl class="velmo-grow" tabindex="-1" [id]="idOf(row)">
          @for (cell of cells() | keyvalue: inOrder; track cell.key) {
            @let text = cellText(row[cell.key]);
            @if (text || isSingle()) {
              <div class="velmo-fact">
                <dt>{{ cell.value | translate }}</dt>
                <dd>
                  <bdi [dir]="directionOf(text)">{{ text }}</bdi>
                </dd>
              </div>
            }
          }
        </dl>
        <div class="actions">
          @if (openable()) {
            <ion-button
              fill="clear"
              [attr.aria-label]="('forms.buttons.edit.label' | translate) + ': ' + name"
              (click)="opened.emit(row)"
            >
              <ion-icon slot="icon-only" name="create-outline" aria-hidden="true" />
            </ion-button>
          }
          @if (removable()) {
            <ion-button
              fill="clear"
              [attr.aria-label]="('forms.buttons.delete.title' | translate) + ': ' + name"
              (click)="removed.emit(row)"
            >
              <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
            </ion-button>
          }
        </div>
        @if (more(); as more) {
          <div class="more" role="group" [attr.aria-label]="name">
            <ng-container *ngTemplateOutlet="more; context: { $implicit: row }" />
          </div>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      margin-block-end: var(--velmo-space-5);
    }
    .velmo-card-row {
      flex-wrap: wrap;
      row-gap: 0;
    }
    .actions {
      display: flex;
      flex-direction: column;
      margin-inline-end: calc(-1 * var(--velmo-space-2));
    }
    .actions:empty {
      display: none;
    }
    .more {
      flex-basis: 100%;
    }
  `,
})
export class RowsComponent {
  readonly rows = input<Model[]>();
  /** The key of the list's title. */
  readonly caption = input<string>();
  /** The members that are shown, each with the key of its caption. */
  readonly cells = input.required<Record<string, string>>();
  readonly openable = input(false);
  readonly removable = input(false);
  readonly opened = output<Model>();
  readonly removed = output<Model>();
  protected readonly more = contentChild(TemplateRef);
  protected readonly directionOf = directionOf;
  /** A row of one member says whose place is empty, where it has lost that. */
  protected readonly isSingle = computed(() => Object.keys(this.cells()).length === 1);
  protected readonly idOf = idOf;
  protected readonly inOrder = inOrder;
  protected readonly nameOf = nameOf;
  protected readonly cellText = cellText;
  protected readonly titleIn = titleIn;
}
