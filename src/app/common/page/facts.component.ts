import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IonRouterLinkWithHref } from '@ionic/angular/ion-router-link';
import { TranslatePipe } from '@ngx-translate/core';
import { toWebUrl } from '../web-urls';
import { toEnglishDigits } from '../input-normalization';
import { getPhoneUrl, splitPhoneField } from '../phone-numbers';
import { PlainTextDirective } from './plain-text.directive';
import { WebLinkDirective } from './site.directive';
import { StarsComponent } from './stars.component';

/** Translation key of a label, and the value that a page displays beside the label. */
export type Fact = readonly [label: string, value?: string | number | FactValue | null];

/** Returns the labels and values that a page displays for a record. Entries that are `false` are not displayed. */
export type Facts<T> = (record: T) => (Fact | false)[];

interface FactValue {
  text: string;
  /** Rating from 1 to 5, displayed as stars. */
  stars?: number;
  /** Runs when the user taps the value. */
  tap?: () => void;
  /** Router link, if the value links to a page of the app. */
  route?: unknown[];
  /** The parts of a text that contains links. Every second part becomes a link if `getUrl` returns its URL. */
  parts?: string[];
  getUrl?: (part: string) => string | undefined;
}

/** Converts a number to text. Returns an empty string for a missing value. */
export const toNumberText = (value?: string | number) => String(value ?? '');
/** Converts a number to text. Returns a space for a missing value, so that the page still displays the label. */
export const toTextOrSpace = (value?: string | number) => toNumberText(value) || ' ';
export const pageLink = (text: string | undefined, ...route: unknown[]) => (text ? { text, route } : undefined);
export const starRating = (value?: number) => (value ? { text: String(value), stars: value } : undefined);

/** Creates a function that turns the phone numbers, email addresses or websites in a text into links. */
const createLinks = (split: (text: string) => string[], getUrl: FactValue['getUrl']) => (text?: string) =>
  text?.trim() ? { text, parts: split(text), getUrl } : undefined;
export const phoneLinks = createLinks((text) => splitPhoneField(toEnglishDigits(text)), getPhoneUrl);
export const emailLinks = createLinks(
  (text) => text.split(/([^\s,;،؛/]+)/),
  (emailAddress) => (/^[^@]+@[^@]+$/.test(emailAddress) ? `mailto:${emailAddress}` : undefined),
);
export const websiteLinks = createLinks((text) => text.split(/((?:[^\s,;،؛]|,(?=\S))+)/), toWebUrl);

/**
 * List of labels and values, such as the name and the phone number of a charity. With `headed`, the first value becomes
 * the heading.
 */
@Component({
  selector: 'app-facts',
  imports: [
    IonRouterLinkWithHref,
    NgTemplateOutlet,
    PlainTextDirective,
    RouterLink,
    WebLinkDirective,
    StarsComponent,
    TranslatePipe,
  ],
  template: `
    <ng-template #value let-fact>
      @if (fact.route) {
        <a class="velmo-words" [routerLink]="fact.route">{{ fact.text }}</a>
      } @else if (fact.parts) {
        <bdi>
          @for (part of fact.parts; track $index) {
            @if ($odd && fact.getUrl(part); as url) {
              <a class="velmo-words" dir="ltr" [appSite]="url">{{ part }}</a>
            } @else {
              {{ part }}
            }
          }
        </bdi>
      } @else if (fact.tap) {
        <button type="button" class="velmo-words" (click)="fact.tap()">{{ fact.text }}</button>
      } @else if (fact.stars) {
        <app-stars [label]="fact.label | translate" [value]="fact.stars" />
      } @else {
        <bdi [appPlainText]="fact.text"></bdi>
      }
    </ng-template>

    @if (name()?.text) {
      <h2>
        <ng-container [ngTemplateOutlet]="value" [ngTemplateOutletContext]="{ $implicit: name() }" />
      </h2>
    }
    <dl>
      @for (fact of visibleFacts(); track fact.label) {
        <div class="velmo-fact">
          <dt>{{ fact.label | translate }}</dt>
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
    /* In a list, the space between the records separates them, so the lines need no border. */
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
  /** Text that replaces a missing value. If it is empty, the label of a missing value is hidden, too. */
  readonly missingText = input('');

  readonly headed = input(false, { transform: booleanAttribute });

  private readonly allFacts = computed(() =>
    this.facts()(this.record())
      .filter((fact) => fact !== false)
      .map(([label, value]) => ({ label, ...toFactValue(value || this.missingText()) })),
  );
  protected readonly name = computed(() => (this.headed() ? this.allFacts()[0] : undefined));
  protected readonly visibleFacts = computed(() => this.allFacts().filter((fact) => fact.text && fact !== this.name()));
}

const toFactValue = (value: string | number | FactValue): FactValue =>
  typeof value === 'object' ? value : { text: String(value) };
