import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { toWebUrl } from '../web-urls';
import { getTextDirection } from '../text-direction';
import { getPhoneUrl, splitAtPhoneNumbers } from '../numbers';
import { SiteDirective } from './site.directive';
import { StarsComponent } from './stars.component';

/** The key of a caption, and what stands beside it. */
export type Fact = readonly [caption: string, value?: string | number | FactValue | null];

/** What a page tells about one record. */
export type Facts<T> = (record: T) => (Fact | false)[];

interface FactValue {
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
export const numberText = (value?: string | number) => String(value ?? '');
/** Keeps the line of a value that may be 0 or missing. */
export const textOrBlank = (value?: string | number) => numberText(value) || ' ';
export const pageLink = (text: string | undefined, ...route: unknown[]) => (text ? { text, route } : undefined);
export const starRating = (value?: number) => (value ? { text: String(value), stars: value } : undefined);

/** Two numbers in one field are two links; "none" is no address. */
const createLinks = (split: (text: string) => string[], addressOf: FactValue['addressOf']) => (text?: string) =>
  text?.trim() ? { text, parts: split(text), addressOf } : undefined;
export const phoneLinks = createLinks(splitAtPhoneNumbers, getPhoneUrl);
export const emailLinks = createLinks(
  (text) => text.split(/([^\s,;،؛/]+)/),
  (address) => (/^[^@]+@[^@]+$/.test(address) ? `mailto:${address}` : undefined),
);
export const websiteLinks = createLinks((text) => text.split(/((?:[^\s,;،؛]|,(?=\S))+)/), toWebUrl);

/** The facts about a record, one below the other. In a list the first one is its name, which heads the others. */
@Component({
  selector: 'app-facts',
  imports: [IonRouterLinkWithHref, NgTemplateOutlet, RouterLink, SiteDirective, StarsComponent, TranslatePipe],
  template: `
    <ng-template #value let-fact>
      @if (fact.route) {
        <a class="velmo-words" [routerLink]="fact.route">{{ fact.text }}</a>
      } @else if (fact.parts) {
        <bdi [dir]="getTextDirection(fact.text)">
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
        <bdi [dir]="getTextDirection(fact.text)">{{ fact.text }}</bdi>
      }
    </ng-template>

    @if (name()?.text) {
      <h2>
        <ng-container [ngTemplateOutlet]="value" [ngTemplateOutletContext]="{ $implicit: name() }" />
      </h2>
    }
    <dl>
      @for (fact of visibleFacts(); track fact.caption) {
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
  readonly record = input.required<T>();
  readonly facts = input.required<Facts<T>>();
  /** What stands for a missing value; without it the whole fact is left out. */
  readonly missingText = input('');

  readonly headed = input(false, { transform: booleanAttribute });

  protected readonly getTextDirection = getTextDirection;
  private readonly allFacts = computed(() =>
    this.facts()(this.record())
      .filter((fact) => fact !== false)
      .map(([caption, value]) => ({ caption, ...toFactValue(value || this.missingText()) })),
  );
  protected readonly name = computed(() => (this.headed() ? this.allFacts()[0] : undefined));
  protected readonly visibleFacts = computed(() => this.allFacts().filter((fact) => fact.text && fact !== this.name()));
}

const toFactValue = (value: string | number | FactValue): FactValue =>
  typeof value === 'object' ? value : { text: String(value) };
