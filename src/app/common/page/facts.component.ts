import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { addressOf } from '../addresses';
import { directionOf } from '../direction';
import { callOf, splitAtTelephones } from '../numbers';
import { SiteDirective } from './site.directive';
import { StarsComponent } from './stars.component';

/** The key of a caption, and what stands beside it. */
export type Fact = readonly [caption: string, value?: string | number | Value | null];

/** What a page tells about one record. */
export type Facts<T> = (record: T) => (Fact | false)[];

interface Value {
  text: string;
  /** Of five. */
  stars?: number;
  /** What a tap does. */
  tap?: () => void;
  /** A page of the app. */
  route?: unknown[];
  /** The parts of the text, of which every second one may lead somewhere. */
  parts?: string[];
  addressOf?: (part: string) => string | undefined;
}

/** A number of which 0 says something, too. */
export const counted = (value?: string | number) => String(value ?? '');
/** Keeps the line of a value that may be 0 or missing. */
export const always = (value?: string | number) => counted(value) || ' ';
export const linkTo = (text: string | undefined, ...route: unknown[]) => (text ? { text, route } : undefined);
export const stars = (value?: number) => (value ? { text: String(value), stars: value } : undefined);

/** Two numbers in one field are two links; "none" is no address. */
const links = (split: (text: string) => string[], addressOf: Value['addressOf']) => (text?: string) =>
  text?.trim() ? { text, parts: split(text), addressOf } : undefined;
export const phone = links(splitAtTelephones, callOf);
export const mail = links(
  (text) => text.split(/([^\s,;،؛/]+)/),
  (address) => (/^[^@]+@[^@]+$/.test(address) ? `mailto:${address}` : undefined),
);
export const site = links((text) => text.split(/((?:[^\s,;،؛]|,(?=\S))+)/), addressOf);

/** The facts about a record, one below the other. In a list the first one is its name, which heads the others. */
@Component({
  selector: 'app-facts',
  imports: [IonRouterLinkWithHref, NgTemplateOutlet, RouterLink, SiteDirective, StarsComponent, TranslatePipe],
  template: `
    <ng-template #value let-fact>
      @if (fact.route) {
        <a class="velmo-words" [routerLink]="fact.route">{{ fact.text }}</a>
      } @else if (fact.parts) {
        <bdi [dir]="directionOf(fact.text)">
          @for (part of fact.parts; track $index) {
            @if ($odd && fact.addressOf(part); as address) {
              <a class="velmo-words" dir="ltr" [appSite]="address">{{ part }}</a>
            } @else {
              {{ part }}
            }
          }
        </bdi>
      } @else if (fact.tap) {
        <button type="button" class="velmo-words" (click)="fact.tap()">{{ fact.text }}</button>
      } @else if (fact.stars) {
        <app-stars [label]="fact.caption | translate" [value]="fact.stars" />
      } @else {
        <bdi [dir]="directionOf(fact.text)">{{ fact.text }}</bdi>
      }
    </ng-template>

    @if (name()?.text) {
      <h2>
        <ng-container [ngTemplateOutlet]="value" [ngTemplateOutletContext]="{ $implicit: name() }" />
      </h2>
    }
    <dl>
      @for (fact of shown(); track fact.caption) {
        <div class="velmo-fact">
          <dt>{{ fact.caption | translate }}</dt>
          <dd>
            <ng-container [ngTemplateOutlet]="value" [ngTemplateOutletContext]="{ $implicit: fact }" />
          </dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: block;
      justify-self: stretch;
    }
    :host(.velmo-card) {
      padding: var(--velmo-space-1) var(--velmo-space-4);
    }
    /* several records are told apart by the room around each, not by lines */
    :host(:not(.velmo-card)) .velmo-fact {
      --above: var(--velmo-space-1);
      padding-block: var(--above);
      border: 0;
    }
    h2 {
      margin-block-end: var(--velmo-space-1);
      font-size: var(--velmo-text-lg);
    }
    h2 + dl {
      font-size: var(--velmo-text-sm);
    }
    button {
      padding-inline: 0;
      border: 0;
      background: none;
      color: var(--velmo-link);
      font: inherit;
      text-align: start;
      text-decoration: underline;
      vertical-align: top;
    }
  `,
})
export class FactsComponent<T> {
  readonly of = input.required<T>();
  readonly facts = input.required<Facts<T>>();
  /** What stands for a missing value; without it the whole fact is left out. */
  readonly missing = input('');

  readonly headed = input(false, { transform: booleanAttribute });

  protected readonly directionOf = directionOf;
  private readonly all = computed(() =>
    this.facts()(this.of())
      .filter((fact) => fact !== false)
      .map(([caption, value]) => ({ caption, ...asValue(value || this.missing()) })),
  );
  protected readonly name = computed(() => (this.headed() ? this.all()[0] : undefined));
  protected readonly shown = computed(() => this.all().filter((fact) => fact.text && fact !== this.name()));
}

const asValue = (value: string | number | Value): Value =>
  typeof value === 'object' ? value : { text: String(value) };
